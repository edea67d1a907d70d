#include "View/Competitions/CompetitionEntryRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Competitions/CompetitionLeaderboard.h"

COMPONENT(CompetitionEntryRenderer, LeaderboardEntryRenderer, prize)

void CompetitionEntryRenderer::OnDataChanged() {
    LeaderboardEntryRenderer::OnDataChanged();
    auto& record = Object().FindInAncestors<CompetitionLeaderboard>()->Record();
    prize->Show(record.GetRewardBasedOnPosition(Position()));
}
