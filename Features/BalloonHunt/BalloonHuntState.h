#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

struct BalloonHuntSettingsMsg {
    int32_t unlockLevel = 0;  // won levels
    std::vector<Reward> commonRewards, rareRewards, epicRewards;
    int32_t numOfCommonRewards = 0, numOfRareRewards = 0, numOfEpicRewards = 0;  // on a board
    std::vector<int32_t> popPrices;  // by how many gifts of the board are found
    int32_t maxCompletions = 10;     // boards
    RECORD(BalloonHuntSettingsMsg, unlockLevel, commonRewards, rareRewards, epicRewards, numOfCommonRewards, numOfRareRewards,
           numOfEpicRewards, popPrices, maxCompletions)

    std::string FindFault() const;  // why nobody could hunt; empty: all is well
};

// The server's word.
struct BalloonHuntMsg {
    int64_t id = 0, endTimestamp = 0;
    BalloonHuntSettingsMsg settings;
    RECORD(BalloonHuntMsg, id, endTimestamp, settings)
};

// A gift of the board. Which balloon it is in isn't decided before one pops.
struct BalloonReward {
    int32_t Id = 0;  // from 1
    ::Reward Reward;
    RECORD(BalloonReward, Id, Reward)
};

struct BalloonHuntState {
    int64_t Id = 0, EndTimestamp = 0;
    std::vector<BalloonReward> Rewards;
    std::vector<int32_t> ClaimedRewards;
    bool PopUnlocked = false;  // the next one is paid for
    int32_t PaidForPop = 0;    // coins, until it is used
    std::vector<int32_t> PoppedBallons, BallonIds;
    int32_t NumCompleted = 0;
    bool Shown = false;
    RECORD(BalloonHuntState, Id, EndTimestamp, Rewards, ClaimedRewards, PopUnlocked, PaidForPop, PoppedBallons, BallonIds, NumCompleted,
           Shown)

    std::optional<BalloonHuntSettingsMsg> settings;  // not saved

    void DealBoard();
    bool HasGifts() const { return ClaimedRewards.size() < Rewards.size(); }
};
