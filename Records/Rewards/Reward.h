#pragma once

#include "Records/Collection/CollectionPiece.h"
#include "Records/Rewards/RewardKind.h"

struct Reward;
using Rewards = std::vector<Reward>;

// Something that the player is given, buys or pays.
struct Reward {
    ::RewardType RewardType = ::RewardType::None;
    int32_t Amount = 0;    // a factor for multipliers; below 0 it is spent
    int32_t Duration = 0;  // minutes, for timed kinds
    std::vector<CollectionPiece> ClaimedCollectionPieces;  // what was in a pack, for the screen that shows it
    RECORD(Reward, RewardType, Amount, Duration, ClaimedCollectionPieces)

    // Credits it, tells analytics, and opens chests and packs. What that is for each kind: Model/Rewards/RewardCredit.h.
    void Assign(RewardSource rewardSource);

    bool IsValid() const;
    bool ShowDuration() const { return IsTimedReward(RewardType); }
    bool ShowAmount() const;

    static Reward FromCoins(int32_t coins) { return {::RewardType::Coins, coins, 0, {}}; }
    static void AssignValue(Reward& reward, int32_t value);
    std::vector<Reward> Unpack() const;  // what a bundle consists of; nothing for all else
    void Merge(const Reward& other);
    static std::vector<Reward> MergeRewards(const std::vector<Reward>& claimedRewards);  // one for each kind
};
