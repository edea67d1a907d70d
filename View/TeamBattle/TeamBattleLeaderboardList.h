#pragma once

#include "View/Competitions/TeamMembers.h"
#include "View/Leaderboards/TeamLeaderboardEntry.h"

// Lists the teams, or the members of the player's team.
class TeamBattleLeaderboardList : public TeamMembersList {
public:
    TemplateRef teamRenderer;

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// The row of a team, with the prize that each member gets for the team's rank. Its data is a `const TeamBattleLeaderboardEntry*`.
class TeamBattleTeamRenderer : public TeamLeaderboardEntry {
public:
    Ref<Label> pointsLabel;
    Ref<CompetitionPrizeView> prize;

private:
    void OnDataChanged() override;
    void OnClick() override;
    void OnRewardClick();
};
