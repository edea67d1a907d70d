#include "View/Leaderboards/HallOfFameLeaderboardEntry.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(HallOfFameLeaderboardEntry, LeaderboardEntryRenderer, currencyIcon)

void HallOfFameLeaderboardEntry::OnDataChanged() {
    LeaderboardEntryRenderer::OnDataChanged();
    currencyIcon->SetSprite(Compose("hall_of_fame_", std::clamp(Index, 0, 3)));
}
