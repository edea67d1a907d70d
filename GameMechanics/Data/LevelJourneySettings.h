#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"

// One step of the player's journey: which level file is played, and how hard it is meant to be.
struct LevelJourneySettings {
    LevelDifficulty UserDifficulty = LevelDifficulty::Hard;
    int32_t InternalLevel = 0;  // the number of the level file
    int32_t ExtraStartCards = 0;
    bool MomGiftControl = false;
    bool SuperCopterControl = false;
    bool CanOverrideMomControl = false;
    double DesiredWinRate = 0;
    double MomGiftMultiplier = 0;
    RECORD(LevelJourneySettings, UserDifficulty, InternalLevel, ExtraStartCards, MomGiftControl, SuperCopterControl, CanOverrideMomControl,
           DesiredWinRate, MomGiftMultiplier)
};
