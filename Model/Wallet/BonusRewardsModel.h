#pragma once

#include "Model/BaseModel.h"
#include "Model/Wallet/ActiveBonusRewards.h"

struct Reward;

// Factors and extra cards for some time.
class BonusRewardsModel : public BaseModel<BonusRewardsModel> {
public:
    OneActiveBonusReward* GetActiveBonus(RewardType type) const;  // running or not; none: there never was one
    bool IsActive(RewardType type) const;
    int GetRewardMultiplier() const { return AmountOr(RewardType::RewardsMultiplier, 1); }
    int GetCardMasteryMultiplier() const { return AmountOr(RewardType::CardTreasuryMultiplier, 1); }
    int GetStartLevelExtraCards() const { return AmountOr(RewardType::StartLevelExtraCard, 0); }

    void AssignBonusReward(const Reward& reward);  // one that runs is lengthened and keeps its factor

private:
    int AmountOr(RewardType type, int otherwise) const;
};
