#pragma once

#include "Model/BaseModel.h"
#include "Model/Wallet/ActiveBonusRewards.h"

struct Reward;

// Bonuses that last for some time: multipliers for rewards, and extra cards at the start of a level.
class BonusRewardsModel : public BaseModel<BonusRewardsModel> {
public:
    OneActiveBonusReward* GetActiveBonus(RewardType type) const;  // also returns a bonus that is over; null if there never was one
    bool IsActive(RewardType type) const;
    int GetRewardMultiplier() const { return AmountOr(RewardType::RewardsMultiplier, 1); }
    int GetCardMasteryMultiplier() const { return AmountOr(RewardType::CardTreasuryMultiplier, 1); }
    int GetStartLevelExtraCards() const { return AmountOr(RewardType::StartLevelExtraCard, 0); }

    void AssignBonusReward(const Reward& reward);  // extends a running bonus, which keeps its amount

private:
    int AmountOr(RewardType type, int otherwise) const;
};
