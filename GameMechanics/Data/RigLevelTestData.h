#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "GameMechanics/Data/PowerUpLevelInfo.h"

// Describes a test run: which level is played, and which level of Mom's Gift and which power-ups the player has.
struct RigLevelTestData {
    ::LevelJourneySettings LevelJourneySettings;
    int32_t momsGiftLevel = 0;
    std::vector<PowerUpLevelInfo> powerUps;
    RECORD(RigLevelTestData, LevelJourneySettings, momsGiftLevel, powerUps)
};
