#pragma once

#include "Records/Competitions/TeamBattleMessages.h"
#include "View/Common/TabButton.h"
#include "View/Competitions/CompetitionLeaderboard.h"
#include "View/Competitions/TeamInvitation.h"

class PlayTeamBattlePopup : public TeamInvitation {
public:
    static Ref<PlayTeamBattlePopup> Show(From from);

private:
    void OpenLeaderboard() override;
};

// The leaderboard of the Pillow Fight, a competition between teams. One tab shows the teams, the other who has helped the player's team.
class TeamBattleLeaderboardPopup : public CompetitionLeaderboard {
public:
    Ref<TabButton> teamsTab, myTeamsTab;
    Ref<SceneObject> emptyReward;  // in place of the prize for a team that gets none

    static Ref<TeamBattleLeaderboardPopup> Show();
    const TeamBattle& Battle() const { return *static_cast<const TeamBattle*>(Record().message.get()); }

private:
    void OnStart() override;
    void UpdateHeader() override;
    std::vector<std::any> Rows() const override;
    void PinOwnRow() override;
    Result FindOwnResult() const override;
    void ShowExplanation() override { PlayTeamBattlePopup::Show(CompetitionInvitation::From::Leaderboard); }

    void OnTeamTabClicked() { SelectTab(true); }
    void OnMyTeamTabClicked() { SelectTab(false); }
    void SelectTab(bool isTeams);

    bool _teamsTabSelected = true;
};
