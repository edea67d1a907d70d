#include "View/TeamBattle/TeamBattlePopups.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "View/Competitions/TeamMembers.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

COMPONENT(PlayTeamBattlePopup, TeamInvitation)
COMPONENT(TeamBattleLeaderboardPopup, CompetitionLeaderboard, teamsTab, myTeamsTab, emptyReward, OnTeamTabClicked, OnMyTeamTabClicked)

static TeamBattleModel& Fight() { return TeamBattleModel::Instance(); }

Ref<PlayTeamBattlePopup> PlayTeamBattlePopup::Show(From from) {
    return Open<PlayTeamBattlePopup>("UI/Popup/HomeScreen/TeamBattle/PlayTeamBattlePopup", Fight(), from);
}

void PlayTeamBattlePopup::OpenLeaderboard() { TeamBattleLeaderboardPopup::Show(); }

Ref<TeamBattleLeaderboardPopup> TeamBattleLeaderboardPopup::Show() {
    return Open<TeamBattleLeaderboardPopup>("UI/Popup/HomeScreen/TeamBattle/TeamBattleLeaderboardPopup", Fight());
}

void TeamBattleLeaderboardPopup::OnStart() {
    teamsTab->Select();
    myTeamsTab->Deselect();
    CompetitionLeaderboard::OnStart();
}

CompetitionLeaderboard::Result TeamBattleLeaderboardPopup::FindOwnResult() const {
    int32_t position = Fight().TeamPosition();
    return {position, TeamBattleModel::GetTeamRewardBasedOnPosition(Battle(), position + 1)};
}

void TeamBattleLeaderboardPopup::UpdateHeader() {
    CompetitionLeaderboard::UpdateHeader();
    emptyReward->SetActive(!headerPrize->Object().IsActiveSelf());
}

// Returns the rows of the selected tab: all teams, or the members of the player's team.
std::vector<std::any> TeamBattleLeaderboardPopup::Rows() const {
    return _teamsTabSelected ? ItemsOf<TeamBattleLeaderboardEntry>(Battle().teams) : TeamMembersList::CreateRows(Record());
}

void TeamBattleLeaderboardPopup::PinOwnRow() { pinnedRow->Pin(_teamsTabSelected ? Fight().TeamPosition() : -1); }

// Shows the ranking of all teams, or the members of the player's team with the points that they have brought.
void TeamBattleLeaderboardPopup::SelectTab(bool isTeams) {
    bool isLoading = usersList->Items().empty();
    if (isTeams == _teamsTabSelected || isLoading)
        return;

    _teamsTabSelected = isTeams;
    auto& selectedTab = isTeams ? teamsTab : myTeamsTab;
    auto& otherTab = isTeams ? myTeamsTab : teamsTab;
    selectedTab->Select();
    otherTab->Deselect();
    UpdateList();
}
