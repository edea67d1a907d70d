#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class LevelDifficulty : int32_t;

// Gives a popup the colours of the level that it belongs to. Each template sets only the references that it needs.
class LevelPopupSkinController : public Component {
public:
    Ref<AtlasImage> backgroundSkin, titleBanner, btnCloseBg, imgLevelBanner, imgPopupContent;
    Ref<AtlasImage> bgSquare, titleSquare;  // in the small popup that asks before a level is given up
    Ref<Label> title;  // on the ribbon of either popup

    void UpdateAll(LevelDifficulty levelDifficulty, bool isGardenLeague);
    void UpdateForNextLevel();  // for a popup that opens before the level has started
};
