#pragma once

#include "Records/Rewards/Reward.h"

// Gifts for who comes back after days.
class WelcomeBackUtil {
public:
    static bool HasWelcomeBackReward();
    static int GetDaysPassed();
    static std::vector<Reward> GetWelcomeBackGifts();
    static std::vector<Reward> TakeGifts();  // credits them, once a login
};
