#pragma once

#include "View/Competitions/CompetitionStartLevelBlock.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

class CarRaceStartLevelController : public CompetitionStartLevelBlock {
public:
    Ref<AtlasImage> lights;

private:
    MatchedCompetition& Event() const override;
    std::vector<std::any> Rows() const override;  // the players, and an empty item for the finish line
    void AnimateInvitation() override;
};

// Lists the players who have arrived, then the finish line, then the players who are still driving.
class CarRaceStartLevelList : public Spool {
public:
    TemplateRef finishEntry;

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

class CarRaceMiniUserLeaderboardRenderer : public LeaderboardEntryRenderer {
private:
    int Position() const override;
    void UpdateScore(int32_t points) override;
    void UpdatePositionImage(AtlasImage& image, int position) override;
};
