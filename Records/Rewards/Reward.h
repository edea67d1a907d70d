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
    std::vector<CollectionPiece> ClaimedCollectionPieces;  // what was in a pack, once it was assigned
    RECORD(Reward, RewardType, Amount, Duration, ClaimedCollectionPieces)

    std::vector<Reward> Contents;  // of a chest, once it was assigned; neither saved nor sent

    // Credits it, tells analytics, and opens chests and packs. What that is for each kind: Model/Rewards/RewardCredit.h.
    // Afterwards it is what the player really got, for the screen that shows it: what was drawn can't be told from the settings.
    void Assign(RewardSource rewardSource);

    bool IsValid() const;
    bool ShowDuration() const { return IsTimedReward(RewardType); }
    bool ShowAmount() const;

    static Reward FromCoins(int32_t coins) { return {::RewardType::Coins, coins, 0, {}}; }
    static void AssignValue(Reward& reward, int32_t value);
    std::vector<Reward> Unpack() const;  // what a bundle consists of; nothing for all else
    void Merge(const Reward& other);
    static std::vector<Reward> MergeRewards(const std::vector<Reward>& claimedRewards);  // one for each kind
    static std::vector<Reward> Summarize(const std::vector<Reward>& claimedRewards);     // the same with what was in chests
    // The packs in which there were album pieces, also those out of chests.
    static std::vector<Reward> FindOpenedPacks(const std::vector<Reward>& claimedRewards);
};
