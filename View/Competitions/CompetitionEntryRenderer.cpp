#include "View/Competitions/CompetitionEntryRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Competitions/CompetitionLeaderboard.h"

COMPONENT(CompetitionEntryRenderer, LeaderboardEntryRenderer, prize)

void CompetitionEntryRenderer::OnDataChanged() {
    LeaderboardEntryRenderer::OnDataChanged();
    prize->Show(Object().FindInAncestors<CompetitionLeaderboard>()->Record().GetRewardBasedOnPosition(Position()));
}
