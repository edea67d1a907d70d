#include "View/CookieRush/CookieRushPopups.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CookieRush/CookieRushModel.h"

COMPONENT(JoinCookieRushEventPopup, CompetitionInvitation)
COMPONENT(CookieRushMatchmakingPopup, Popup, cookiesLayout)
COMPONENT(CookieRushLeaderboardPopup, CompetitionLeaderboard, emptyReward)
COMPONENT(CookieRushLeaderboardUserRenderer, CompetitionEntryRenderer)

static CookieRushModel& Rush() { return CookieRushModel::Instance(); }

Ref<JoinCookieRushEventPopup> JoinCookieRushEventPopup::Show(From from) {
    return Open<JoinCookieRushEventPopup>("UI/Popup/HomeScreen/CookieRush/JoinCookieRushPopup", Rush(), from);
}

void JoinCookieRushEventPopup::OnStart() {
    MatchedInvitation::OnStart();
    description->SetParameter("duration", std::to_string(Rush().EventDuration()));
}

void JoinCookieRushEventPopup::OpenLeaderboard() { CookieRushLeaderboardPopup::Show(); }

// ---- Search

Ref<CookieRushMatchmakingPopup> CookieRushMatchmakingPopup::Show() {
    return FromTemplate<CookieRushMatchmakingPopup>("UI/Popup/HomeScreen/CookieRush/CookieRushMatchmakingPopup");
}

MatchedCompetition& CookieRushMatchmakingPopup::Event() const { return Rush(); }

void CookieRushMatchmakingPopup::OnStart() {
    MatchmakingPopup::OnStart();
    cookiesLayout->Object().SetActive(false);
}

// While the game looks for opponents, cookies spread to a full ring, which then turns slowly.
Routine CookieRushMatchmakingPopup::ShowSearch() {
    cookiesLayout->Object().SetActive(true);
    cookiesLayout->maxAngle = 0;
    co_await TweenExtensions::DoMaxAngle(cookiesLayout, 360, 1);
    co_await TweenExtensions::DoStartAngle(cookiesLayout, 360, 5).Ease(Ease::Linear);
}

// ---- Leaderboard

Ref<CookieRushLeaderboardPopup> CookieRushLeaderboardPopup::Show() {
    return Open<CookieRushLeaderboardPopup>("UI/Popup/HomeScreen/CookieRush/CookieRushLeaderboardPopup", Rush());
}

// The header shows the prize for the player's place, or another picture if this place wins nothing.
void CookieRushLeaderboardPopup::UpdateHeader() {
    CompetitionLeaderboard::UpdateHeader();
    emptyReward->SetActive(!headerPrize->Object().IsActiveSelf());
}
