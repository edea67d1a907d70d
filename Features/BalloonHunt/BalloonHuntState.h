#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

struct BalloonHuntSettingsMsg {
    int32_t unlockLevel = 0;  // won levels
    std::vector<Reward> commonRewards, rareRewards, epicRewards;
    int32_t numOfCommonRewards = 0, numOfRareRewards = 0, numOfEpicRewards = 0;  // number on a board
    std::vector<int32_t> popPrices;  // by the number of gifts that are already found on the board
    int32_t maxCompletions = 10;     // number of boards
    RECORD(BalloonHuntSettingsMsg, unlockLevel, commonRewards, rareRewards, epicRewards, numOfCommonRewards, numOfRareRewards,
           numOfEpicRewards, popPrices, maxCompletions)

    std::string FindFault() const;  // returns why the event can't be played; empty if it can
};

// The event as the server sends it.
struct BalloonHuntMsg {
    int64_t id = 0, endTimestamp = 0;
    BalloonHuntSettingsMsg settings;
    RECORD(BalloonHuntMsg, id, endTimestamp, settings)
};

// A gift of the board. It is assigned to a balloon only when one is popped.
struct BalloonReward {
    int32_t Id = 0;  // from 1
    ::Reward Reward;
    RECORD(BalloonReward, Id, Reward)
};

struct BalloonHuntState {
    int64_t Id = 0, EndTimestamp = 0;
    std::vector<BalloonReward> Rewards;
    std::vector<int32_t> ClaimedRewards;
    bool PopUnlocked = false;  // the next pop is paid for
    int32_t PaidForPop = 0;    // coins for the next pop, until it is used
    std::vector<int32_t> PoppedBallons, BallonIds;
    int32_t NumCompleted = 0;
    bool Shown = false;
    RECORD(BalloonHuntState, Id, EndTimestamp, Rewards, ClaimedRewards, PopUnlocked, PaidForPop, PoppedBallons, BallonIds, NumCompleted,
           Shown)

    std::optional<BalloonHuntSettingsMsg> settings;  // not saved

    void DealBoard();
    bool HasGifts() const { return ClaimedRewards.size() < Rewards.size(); }
};
