#pragma once

#include "Records/Collection/CollectionPiece.h"

struct Reward;
enum class RewardSource : int32_t;
enum class RewardType : int32_t;
using Rewards = std::vector<Reward>;

// Something that the player gets, buys or pays with.
struct Reward {
    ::RewardType RewardType{};
    int32_t Amount = 0;    // the factor if this is a multiplier; negative if the player pays with this reward
    int32_t Duration = 0;  // in minutes; only for rewards that last for some time
    std::vector<CollectionPiece> ClaimedCollectionPieces;  // the contents of an album pack after Assign()
    RECORD_IN_SOURCE

    std::vector<Reward> Contents;  // the contents of a chest after Assign(); neither saved nor sent

    // Gives the reward to the player: credits it, logs it for analytics, and opens chests and packs. Model/Rewards/RewardHandler.h
    // shows how each kind is credited. Afterwards this object contains what the player really got. Show this object on the screen and
    // not the settings, because some contents are random.
    void Assign(RewardSource rewardSource);

    bool IsValid() const;
    bool ShowDuration() const;
    bool ShowAmount() const;

    static Reward FromCoins(int32_t coins);
    static void AssignValue(Reward& reward, int32_t value);
    std::vector<Reward> Unpack() const;  // returns the parts of a bundle, or an empty list for all other kinds
    void Merge(const Reward& other);
    static std::vector<Reward> MergeRewards(const std::vector<Reward>& claimedRewards);  // adds up rewards of the same kind
    // Like MergeRewards(), but replaces each chest by its contents.
    static std::vector<Reward> Summarize(const std::vector<Reward>& claimedRewards);
    // Returns all packs that contained album pieces, including packs from chests.
    static std::vector<Reward> FindOpenedPacks(const std::vector<Reward>& claimedRewards);
};
