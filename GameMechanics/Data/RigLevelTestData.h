#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "GameMechanics/Data/PowerUpLevelInfo.h"

// Asks for one level to be played as a test, with what the player would bring along.
struct RigLevelTestData {
    ::LevelJourneySettings LevelJourneySettings;
    int32_t momsGiftLevel = 0;
    std::vector<PowerUpLevelInfo> powerUps;
    RECORD(RigLevelTestData, LevelJourneySettings, momsGiftLevel, powerUps)
};
