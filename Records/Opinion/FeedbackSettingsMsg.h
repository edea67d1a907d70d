#pragma once

#include "Records/Rewards/Reward.h"

// A web page that asks for the player's opinion, and the reward for it.
struct FeedbackSettingsMsg {
    int64_t id = 0;
    std::string url;
    int64_t unlockLevel = 0;
    bool appendUserId = true;
    int32_t minNumberOfLevelsThisSession = 2;
    std::vector<Reward> rewards;
    RECORD(FeedbackSettingsMsg, id, url, unlockLevel, appendUserId, minNumberOfLevelsThisSession, rewards)
};
