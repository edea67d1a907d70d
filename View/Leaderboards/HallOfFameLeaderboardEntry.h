#pragma once

#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A row of the hall of fame. The higher the row, the richer its hoop is embroidered.
class HallOfFameLeaderboardEntry : public LeaderboardEntryRenderer {
public:
    Ref<AtlasImage> currencyIcon;

private:
    void OnDataChanged() override;
    void OnPointsClicked();
};
