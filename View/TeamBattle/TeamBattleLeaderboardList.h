#pragma once

#include "View/Competitions/TeamMembers.h"
#include "View/Leaderboards/TeamLeaderboardEntry.h"

// Teams, or the members of the own one.
class TeamBattleLeaderboardList : public TeamMembersList {
public:
    TemplateRef teamRenderer;

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// One of the teams, with what its place wins for each member. Its item is a `const TeamBattleLeaderboardEntry*`.
class TeamBattleTeamRenderer : public TeamLeaderboardEntry {
public:
    Ref<Label> pointsLabel;
    Ref<CompetitionPrizeView> prize;

private:
    void OnDataChanged() override;
    void OnClick() override;
    void OnRewardClick();
};
