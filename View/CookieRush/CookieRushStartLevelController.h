#pragma once

#include "View/Competitions/CompetitionStartLevelBlock.h"

class CookieRushStartLevelController : public CompetitionStartLevelBlock {
public:
    Ref<AtlasImage> imgOvenClosed;

private:
    MatchedCompetition& Event() const override;
    void AnimateInvitation() override;
};
