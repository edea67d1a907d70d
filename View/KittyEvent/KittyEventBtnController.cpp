#include "View/KittyEvent/KittyEventBtnController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/KittyEvent/KittyEventPopups.h"
#include "View/Tooltips/BonusEvent.h"

COMPONENT(KittyEventBtnController, CompetitionIcon)

void KittyEventBtnController::OnCreated() {
    CompetitionIcon::OnCreated();
    KittyEventModel::Instance().PointsUpdated.Subscribe(*this, &KittyEventBtnController::Refresh);
}

// The icon shows the remaining time, or "Open" if the player can open one of the team's chests.
std::optional<std::string> KittyEventBtnController::FindTimeLabel() const {
    auto& yarn = KittyEventModel::Instance();
    if (!yarn.IsFinished() && yarn.HasTeamRewardForClaim())
        return Words::Translate("KittyTeamEvent/team_event_btn_open");
    return CompetitionIcon::FindTimeLabel();
}

Competition& KittyEventBtnController::Event() const { return KittyEventModel::Instance(); }
void KittyEventBtnController::OpenLeaderboard() { KittyEventLeaderboardPopup::Show(); }
void KittyEventBtnController::OpenInvitation() { PlayKittyEventPopup::Show(CompetitionInvitation::From::Home); }

static constexpr auto ShowKittyEvent = &CompetitionIcon::ShowAtHome<KittyEventBtnController>;
HOME_STEP(Earnings, ShowKittyEvent)
BONUS_EVENT(KittyEvent, "event_icon_kitty_event", BonusEvent::BonusAndDifficulty, [] { return KittyEventModel::Instance().IsJoined(); })
