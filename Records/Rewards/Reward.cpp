#include "Records/Rewards/Reward.h"

#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"

RECORD_MEMBERS(Reward, RewardType, Amount, Duration, ClaimedCollectionPieces)

bool Reward::IsValid() const {
    if (RewardType == ::RewardType::None)
        return false;
    if (RewardType == ::RewardType::LuckyDrawFail)
        return true;
    return IsTimedReward(RewardType) ? Duration != 0 : Amount != 0;
}

bool Reward::ShowDuration() const { return IsTimedReward(RewardType); }

bool Reward::ShowAmount() const {
    auto kind = RewardKind::Of(RewardType);
    return !kind.isTimed || kind.hasFactor;
}

Reward Reward::FromCoins(int32_t coins) { return {::RewardType::Coins, coins, 0, {}}; }

// Sets the amount of a reward, or the minutes if it lasts for some time.
void Reward::AssignValue(Reward& reward, int32_t value) {
    if (IsTimedReward(reward.RewardType)) {
        reward.Duration = value;
        reward.Amount = 2;  // the factor, if this is a multiplier
    } else {
        reward.Amount = value;
    }
}

std::vector<Reward> Reward::Unpack() const {
    auto kind = RewardKind::Of(RewardType);
    std::vector<Reward> parts;
    for (auto part : kind.parts)
        if (part != ::RewardType::None)
            parts.push_back(kind.isTimed ? Reward{part, 0, Duration, {}} : Reward{part, Amount, 0, {}});
    return parts;
}

// Adds another reward of the same kind. Two bonuses that multiply something last longer together, but keep their factor.
void Reward::Merge(const Reward& other) {
    if (!IsMultiplier(RewardType) || Amount == 0)
        Amount += other.Amount;
    Duration += other.Duration;
    ClaimedCollectionPieces.insert(ClaimedCollectionPieces.end(), other.ClaimedCollectionPieces.begin(),
                                   other.ClaimedCollectionPieces.end());
    Contents.insert(Contents.end(), other.Contents.begin(), other.Contents.end());
}

// Returns a list with each kind of reward only once, in the order in which they first appear.
std::vector<Reward> Reward::MergeRewards(const std::vector<Reward>& claimedRewards) {
    std::vector<Reward> merged;
    for (auto& reward : claimedRewards) {
        Reward* sum = nullptr;
        for (auto& other : merged)
            if (other.RewardType == reward.RewardType)
                sum = &other;
        if (!sum) {
            merged.push_back({reward.RewardType, 0, 0, {}});
            sum = &merged.back();
        }
        sum->Merge(reward);
    }
    return merged;
}

std::vector<Reward> Reward::Summarize(const std::vector<Reward>& claimedRewards) {
    std::vector<Reward> all;
    for (auto& reward : claimedRewards)
        if (reward.Contents.empty())
            all.push_back(reward);
        else
            all.insert(all.end(), reward.Contents.begin(), reward.Contents.end());
    return MergeRewards(all);
}

// Returns the packs of album pieces in these rewards, also those that were in a chest.
std::vector<Reward> Reward::FindOpenedPacks(const std::vector<Reward>& claimedRewards) {
    std::vector<Reward> packs;
    for (auto& reward : claimedRewards) {
        if (!reward.ClaimedCollectionPieces.empty())
            packs.push_back(reward);
        for (auto& pack : FindOpenedPacks(reward.Contents))
            packs.push_back(pack);
    }
    return packs;
}
