#pragma once

#include "GameMechanics/Data/RewardType.h"

// A power-up that the player takes into a level.
struct PowerUpLevelInfo {
    ::RewardType RewardType = ::RewardType::None;
    bool ReturnIfUnused = false;  // goes back to the player when its card is still in the stock at the end
    bool IsIntroduction = false;  // lies on top of the stock
    bool IsUnlimited = false;
    RECORD(PowerUpLevelInfo, RewardType, ReturnIfUnused, IsIntroduction, IsUnlimited)
};
