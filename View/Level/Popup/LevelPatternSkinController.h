#pragma once

#include "Engine/Images/AtlasImage.h"
#include "GameMechanics/Data/LevelJourneySettings.h"

// Tints the stitches on a popup's paper, or on the table, like the level.
class LevelPatternSkinController : public Component {
public:
    Ref<AtlasImage> imgPattern;

    void Initialize(LevelDifficulty levelDifficulty, bool isGardenLeague);
};
