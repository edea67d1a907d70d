#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// Gives the frame of the level screen the colours of the level's difficulty (LevelSkin). Streak bars and boosters choose their colours
// themselves.
class LevelDifficultySkinController : public LevelPart {
public:
    Ref<AtlasImage> topBackground, bottomBackground, btnOptionsBg, bgGoals, bgTitleGoals;
    Ref<Label> titleGoals;  // cream text on the ribbon
    std::vector<Ref<AtlasImage>> consumablesBgs;

    void Initialize(LevelViewController& level) override;
};
