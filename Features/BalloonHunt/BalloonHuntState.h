#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

struct BalloonHuntSettingsMsg {
    int32_t unlockLevel = 0;  // won levels
    std::vector<Reward> commonRewards, rareRewards, epicRewards;
    int32_t numOfCommonRewards = 0, numOfRareRewards = 0, numOfEpicRewards = 0;  // gifts of each kind on a board
    std::vector<int32_t> popPrices;  // coins for a pop; the index is the number of gifts already found on the board
    int32_t maxCompletions = 10;     // maximum number of boards; after that, the event is over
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

// A gift of the board. It doesn't belong to a balloon: each pop draws one of the gifts that are left.
struct BalloonReward {
    int32_t Id = 0;  // starts at 1
    ::Reward Reward;
    RECORD(BalloonReward, Id, Reward)
};

struct BalloonHuntState {
    int64_t Id = 0, EndTimestamp = 0;
    std::vector<BalloonReward> Rewards;
    std::vector<int32_t> ClaimedRewards;
    bool PopUnlocked = false;  // the next pop is paid for
    int32_t PaidForPop = 0;    // coins that the player has paid for the next pop; 0 after the pop
    std::vector<int32_t> PoppedBallons, BallonIds;
    int32_t NumCompleted = 0;
    bool Shown = false;
    RECORD(BalloonHuntState, Id, EndTimestamp, Rewards, ClaimedRewards, PopUnlocked, PaidForPop, PoppedBallons, BallonIds, NumCompleted,
           Shown)

    std::optional<BalloonHuntSettingsMsg> settings;  // not saved

    void DealBoard();
    bool HasGifts() const { return ClaimedRewards.size() < Rewards.size(); }
};
