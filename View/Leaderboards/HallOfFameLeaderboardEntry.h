#pragma once

#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A player who won against others. The hoop is embroidered the more richly, the higher the row.
class HallOfFameLeaderboardEntry : public LeaderboardEntryRenderer {
public:
    Ref<AtlasImage> currencyIcon;

private:
    void OnDataChanged() override;
    void OnPointsClicked();
};
