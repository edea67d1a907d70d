#include "View/Settings/SettingsScreenController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Progression/ProgressionModel.h"
#include "Services/Preferences/UserKeystore.h"
#include "Settings/GeneralSettings.h"
#include "View/Settings/SettingsRows.h"

COMPONENT(SettingsScreenController, NavigationScreenView, rows)

static constexpr std::string_view SettingsNotificationKey = "SettingsNotificationKey";

// The player has opened the settings page. Shows what the settings popup may have changed since the page was created. If a dot has led
// here, removes it for good.
void SettingsScreenController::Selected() {
    NavigationScreenView::Selected();
    rows->ShowSavedValues();

    auto& badge = *NotificationBadge::Find(BadgeType::Settings);
    if (!badge.GetData().IsActive())
        return;
    UserKeystore::AddBool(SettingsNotificationKey, true);
    badge.Signal();
}

// Shows a dot at the settings once, to tell players with more than 250 won levels about the Discord community.
static BadgeData GetBadgeData() {
    bool isExperienced = ProgressionModel::Instance().WonLevels() > 250;
    return BadgeData::MarkIf(GeneralSettings::Instance().discordLinkEnabled && isExperienced &&
                             !UserKeystore::HasKey(SettingsNotificationKey));
}
NOTIFICATION_BADGE(
    Settings, [](auto&) {}, GetBadgeData)
