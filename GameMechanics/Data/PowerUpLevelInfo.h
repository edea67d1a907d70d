#pragma once

#include "GameMechanics/Data/RewardType.h"

// A power-up that the player takes into a level.
struct PowerUpLevelInfo {
    ::RewardType RewardType = ::RewardType::None;
    bool ReturnIfUnused = false;  // the player gets it back if its card is still in the stock at the end
    bool IsIntroduction = false;  // new to the player: lies on top of the stock
    bool IsUnlimited = false;
    RECORD(PowerUpLevelInfo, RewardType, ReturnIfUnused, IsIntroduction, IsUnlimited)
};
