#pragma once

#include "Records/Rewards/Reward.h"

// Gifts for a player who comes back after some days.
class WelcomeBackUtil {
public:
    static bool HasWelcomeBackReward();
    static int GetDaysPassed();
    static std::vector<Reward> GetWelcomeBackGifts();
    static std::vector<Reward> ClaimGifts();  // gives the gifts and returns them, once per login
};
