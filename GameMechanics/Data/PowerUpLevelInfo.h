#pragma once

#include "Utility/Record.h"

enum class RewardType : int32_t;

// A power-up that the player takes into a level.
struct PowerUpLevelInfo {
    ::RewardType RewardType{};
    bool ReturnIfUnused = false;  // the player gets it back if its card is still in the stock at the end
    bool IsIntroduction = false;  // new to the player: lies on top of the stock
    bool IsUnlimited = false;
    RECORD_IN_SOURCE
};
