#pragma once

#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A row of the hall of fame. Each of the first three rows has a special icon.
class HallOfFameLeaderboardEntry : public LeaderboardEntryRenderer {
public:
    Ref<AtlasImage> currencyIcon;

private:
    void OnDataChanged() override;
    void OnPointsClicked();
};
