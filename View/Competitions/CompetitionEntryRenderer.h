#pragma once

#include "View/Competitions/CompetitionPrizeView.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A player's row in the leaderboard of a competition, with the prize for the place.
class CompetitionEntryRenderer : public LeaderboardEntryRenderer {
public:
    Ref<CompetitionPrizeView> prize;

protected:
    void OnDataChanged() override;
};
