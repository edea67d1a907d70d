/*
 * Draws a hall of fame row and opens a tooltip when its points are tapped.
 */
#include "View/Leaderboards/HallOfFameLeaderboardEntry.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"
#include "View/Tooltips/HallOfFameTooltip.h"

#include <algorithm>

COMPONENT(HallOfFameLeaderboardEntry, LeaderboardEntryRenderer, currencyIcon, OnPointsClicked)

void HallOfFameLeaderboardEntry::OnDataChanged() {
    LeaderboardEntryRenderer::OnDataChanged();
    // Rows 0 to 2 get their own sprites; from index 3 on, they share hall_of_fame_3.
    currencyIcon->SetSprite(Compose("hall_of_fame_", std::clamp(Index, 0, 3)));
}

void HallOfFameLeaderboardEntry::OnPointsClicked() {
    // The cast holds only if the items come from HallOfFameLeaderboardUser objects.
    if (auto* player = static_cast<const HallOfFameLeaderboardUser*>(Player()))
        HallOfFameTooltip::Show(*player, currencyIcon->Object(), TooltipPosition::Bottom);
}
