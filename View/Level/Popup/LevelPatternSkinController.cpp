#include "View/Level/Popup/LevelPatternSkinController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(LevelPatternSkinController, Component, imgPattern)

void LevelPatternSkinController::Initialize(LevelDifficulty levelDifficulty, bool isGardenLeague) {
    imgPattern->colour = VisualSettings::Instance().GetPatternColor(levelDifficulty, isGardenLeague);
}
