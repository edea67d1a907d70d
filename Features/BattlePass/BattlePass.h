#pragma once

#include "Model/LiveEvents/UncollectedGifts.h"
#include "Utility/RecordTypes.h"

// A step on the way through the season.
struct BattlePassMilestone {
    int32_t points = 0;  // stamps from the step before to this one
    Reward freeReward, premiumReward;
    RECORD(BattlePassMilestone, points, freeReward, premiumReward)
};

struct BattlePassSettings {
    int32_t unlockLevel = 0;  // won levels
    std::string productId;
    std::vector<BattlePassMilestone> milestones;
    int32_t extraLives = 3;  // come with the pass, and there may be so many more as long as it runs
    RECORD(BattlePassSettings, unlockLevel, productId, milestones, extraLives)
};

// The server's word.
struct BattlePassMsg {
    int64_t endTimestamp = 0, id = 0;
    BattlePassSettings settings;
    RECORD(BattlePassMsg, endTimestamp, id, settings)
};

struct BattlePassProgress {
    int32_t CurrentPoints = 0;       // towards the next step
    int32_t CurrentRewardIndex = 0;  // that step; all before it are reached
    bool Shown = false;              // the player knows of the pass: from then on levels bring stamps
    std::vector<int32_t> claimedFreeRewards, claimedPremiumRewards;  // steps
    RECORD(BattlePassProgress, CurrentPoints, CurrentRewardIndex, Shown, claimedFreeRewards, claimedPremiumRewards)
};

struct BattlePass : UncollectedGifts {
    int64_t id = 0, endTimestamp = 0;
    bool bought = false;
    BattlePassProgress battlePassProgress;
    int32_t promisedExtraCards = 0;  // that come along, if it was offered in a level
    RECORD(BattlePass, id, endTimestamp, bought, battlePassProgress, promisedExtraCards, uncollected, lastSeasons)

    std::optional<BattlePassSettings> settings;  // not saved
};
