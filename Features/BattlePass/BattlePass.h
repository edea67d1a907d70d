#pragma once

#include "Model/LiveEvents/UncollectedGifts.h"
#include "Utility/RecordTypes.h"

// A step of the Season Pass, with its gifts.
struct BattlePassMilestone {
    int32_t points = 0;  // from the previous step to this one
    Reward freeReward, premiumReward;
    RECORD(BattlePassMilestone, points, freeReward, premiumReward)
};

struct BattlePassSettings {
    int32_t unlockLevel = 0;  // won levels
    std::string productId;
    std::vector<BattlePassMilestone> milestones;
    int32_t extraLives = 3;  // the bought pass gives these lives at once, and raises the maximum by the same number until it ends
    RECORD(BattlePassSettings, unlockLevel, productId, milestones, extraLives)
};

// One season of the Season Pass, as the server sends it.
struct BattlePassMsg {
    int64_t endTimestamp = 0, id = 0;
    BattlePassSettings settings;
    RECORD(BattlePassMsg, endTimestamp, id, settings)
};

struct BattlePassProgress {
    int32_t CurrentPoints = 0;       // points towards the next step
    int32_t CurrentRewardIndex = 0;  // the next step; all steps before it are reached
    bool Shown = false;              // whether this season was introduced to the player
    std::vector<int32_t> claimedFreeRewards, claimedPremiumRewards;  // indices of steps
    RECORD(BattlePassProgress, CurrentPoints, CurrentRewardIndex, Shown, claimedFreeRewards, claimedPremiumRewards)
};

// The current season of the Season Pass, as it is saved for the player.
struct BattlePass : UncollectedGifts {
    int64_t id = 0, endTimestamp = 0;
    bool bought = false;
    BattlePassProgress battlePassProgress;
    int32_t promisedExtraCards = 0;  // extra cards that come with the Season Pass if it was offered in a level
    RECORD(BattlePass, id, endTimestamp, bought, battlePassProgress, promisedExtraCards, uncollected, lastSeasons)

    std::optional<BattlePassSettings> settings;  // not saved
};
