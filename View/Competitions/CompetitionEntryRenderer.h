#pragma once

#include "View/Competitions/CompetitionPrizeView.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A player in a competition, with what the place wins.
class CompetitionEntryRenderer : public LeaderboardEntryRenderer {
public:
    Ref<CompetitionPrizeView> prize;

protected:
    void OnDataChanged() override;
};
