#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// Dresses the frame of the level screen in the colours that tell how hard the level is. Bars and helpers dress themselves.
class LevelDifficultySkinController : public LevelPart {
public:
    Ref<AtlasImage> topBackground, bottomBackground, btnOptionsBg, bgGoals, bgTitleGoals;
    Ref<Label> titleGoals;  // cream letters on the ribbon
    std::vector<Ref<AtlasImage>> consumablesBgs;

    void Initialize(LevelViewController& level) override;
};
