#pragma once

#include "Engine/Images/AtlasImage.h"

enum class LevelDifficulty : int32_t;

// Gives the pattern on a popup or on the table the colour of the level's difficulty.
class LevelPatternSkinController : public Component {
public:
    Ref<AtlasImage> imgPattern;

    void Initialize(LevelDifficulty levelDifficulty, bool isGardenLeague);
};
