#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/LevelJourneySettings.h"

// Dresses a popup in the colours of the level that it belongs to. A template names what it has of all this.
class LevelPopupSkinController : public Component {
public:
    Ref<AtlasImage> backgroundSkin, titleBanner, btnCloseBg, imgLevelBanner, imgPopupContent;
    Ref<AtlasImage> bgSquare, titleSquare;  // of the small popup that asks whether to stop
    Ref<Label> title;                       // cream letters on either ribbon

    void UpdateAll(LevelDifficulty levelDifficulty, bool isGardenLeague);
    void UpdateForNextLevel();  // which the player hasn't begun yet
};
