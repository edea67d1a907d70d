#include "View/Settings/SettingsPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Notifications/RemoteNotificationModel.h"
#include "Features/Opinion/FeedbackModel.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Progression/ProgressionModel.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Utility/Time/GameTime.h"
#include "View/Account/FacebookSignIn.h"
#include "View/Settings/SettingsRows.h"
#include "Utility/Time/Millis.h"

COMPONENT(SettingsPopup, Popup, btnDebug, OnDebugClicked)

Ref<SettingsPopup> SettingsPopup::Show() {
    auto popup = FromTemplate<SettingsPopup>("UI/Popup/SettingsPopup");
    RemoteNotificationModel::Instance().OnNotificationSeen();
    return popup;
}

void SettingsPopup::OnStart() { btnDebug->SetActive(DebugPopup::IsAllowed()); }

// Returns true if there is still something to do in the settings, and the player hasn't opened them for a week.
static bool ShouldSuggestSettings() {
    constexpr int MinWonLevels = 100;
    if (ProgressionModel::Instance().WonLevels() < MinWonLevels)
        return false;
    // SettingsPopup::Show() saves this time (OnNotificationSeen).
    bool wasOpenThisWeek = RemoteNotificationModel::Instance().LastSeenTimestamp() + Millis::Week >= GameTime::UtcNowTimestamp();
    if (wasOpenThisWeek)
        return false;

    bool lacksReminders = SettingsRows::HasNotificationSettings() && !GameNotificationsManager::Instance().AreNotificationsEnabled();
    return FeedbackModel::Instance().IsActive() || lacksReminders || FacebookSignIn::HasReward();
}

NOTIFICATION_BADGE(
    NotificationsDisabled, [](auto& badge) { badge.Follow(RemoteNotificationModel::Instance().OnNotificationSeenEvent); },
    [] { return BadgeData::MarkIf(ShouldSuggestSettings()); })
