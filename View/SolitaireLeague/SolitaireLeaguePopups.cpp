#include "View/SolitaireLeague/SolitaireLeaguePopups.h"

#include "Engine/Singletons/MainThreadUtil.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Areas/AreasModel.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "View/Areas/AreaController.h"
#include "View/Common/Toast.h"
#include "View/Level/LevelRounds.h"
#include "View/Popup/StartLevelPopup/StartLevelHook.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(JoinSolitaireLeaguePopup, Popup, enterBtn, OnClick)
COMPONENT(SolitaireLeagueFinishTasksPopup, Popup, OnContinueClicked)
COMPONENT(SolitaireLeagueLeaderboardPopup, CompetitionLeaderboard)

void JoinSolitaireLeaguePopup::Show() {
    FromTemplate<JoinSolitaireLeaguePopup>("UI/Popup/HomeScreen/SolitaireLeague/JoinSolitaireLeaguePopup");
}

// Joins the Garden League. Then the player is back at home, where the button of the league shows the player's place. If the server doesn't
// answer, the player can play all the same, and the next tap on Play invites again.
Routine JoinSolitaireLeaguePopup::Join() {
    auto& league = SolitaireLeagueModel::Instance();
    enterBtn->SetWaiting(true);
    co_await MainThreadUtil::Run(league.JoinEvent());  // goes on even if this popup is closed meanwhile
    Close();
    if (league.IsJoined())
        co_return;

    Toast::ShowNoAnswer(ToastPlace::Top);  // at the top, so that the toast doesn't cover the button
    StartLevelPopup::Show({}, {});
}

void SolitaireLeagueFinishTasksPopup::Show() {
    FromTemplate<SolitaireLeagueFinishTasksPopup>("UI/Popup/HomeScreen/SolitaireLeague/SolitaireLeagueFinishTasksPopup");
}

void SolitaireLeagueFinishTasksPopup::OnContinueClicked() {
    Close();
    AreaController::Instance->OnTasksClicked();
}

void SolitaireLeagueLeaderboardPopup::Show() {
    Open<SolitaireLeagueLeaderboardPopup>("UI/Popup/HomeScreen/SolitaireLeague/SolitaireLeagueLeaderboardPopup",
                                          SolitaireLeagueModel::Instance());
}

// When the player taps Play, invites to the Garden League, which is for players who have won all levels and furnished all rooms. If only
// rooms are missing, tells the player to furnish them first. Returns false if it has shown nothing; then the level can begin.
static bool InviteToLeague() {
    auto& league = SolitaireLeagueModel::Instance();
    if (league.ShouldJoin()) {  // only true if all rooms are furnished
        JoinSolitaireLeaguePopup::Show();
        return true;
    }
    if (league.ForceToFinishTasks() && AreasModel::Instance().CanFurnish()) {
        SolitaireLeagueFinishTasksPopup::Show();
        return true;
    }
    return false;
}
BEFORE_START_POPUP(InviteToLeague)

// In the Garden League, levels are called rounds. Returns the number of the next one, or nothing if the player takes no part in the league.
static std::optional<LevelRound> NextLeagueRound() {
    auto& league = SolitaireLeagueModel::Instance();
    if (!league.IsJoined())
        return {};
    return LevelRound{league.Round(), "SolitaireLeague/solitaire_league_start_popup_title", "play_button_solitaire_league"};
}
LEVEL_ROUNDS(NextLeagueRound)
