#include "Model/Wallet/BonusRewardsModel.h"

#include "Model/ModelOrder.h"
#include "Model/Rewards/RewardHandler.h"
#include "Model/UserDataOrder.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

bool OneActiveBonusReward::IsActive() const { return EndTimestamp >= GameTime::UtcNowTimestamp(); }

OneActiveBonusReward* BonusRewardsModel::GetActiveBonus(RewardType type) const {
    for (auto& bonus : Data<ActiveBonusRewards>().ActiveBonusRewardsList)
        if (bonus.RewardType == type)
            return &bonus;
    return nullptr;
}

bool BonusRewardsModel::IsActive(RewardType type) const {
    auto* bonus = GetActiveBonus(type);
    return bonus && bonus->IsActive();
}

int BonusRewardsModel::AmountOr(RewardType type, int otherwise) const { return IsActive(type) ? GetActiveBonus(type)->Amount : otherwise; }

// Gives the player a bonus that lasts for some time, such as double rewards. If the player already has this bonus, it lasts longer, but its
// amount stays the same.
void BonusRewardsModel::AssignBonusReward(const Reward& reward) {
    auto& list = Data<ActiveBonusRewards>().ActiveBonusRewardsList;
    auto* bonus = GetActiveBonus(reward.RewardType);
    if (!bonus)
        bonus = &list.emplace_back(OneActiveBonusReward{reward.RewardType, 0, 0});

    int64_t now = GameTime::UtcNowTimestamp();
    bool isOver = bonus->EndTimestamp < now;
    if (isOver) {
        bonus->EndTimestamp = now;
        bonus->Amount = reward.Amount;
    }
    bonus->EndTimestamp += TimeUtil::ToMillisFromMin(reward.Duration);
    SaveState();
}

MODEL(BonusRewardsModel)
REWARD_HANDLER(Bonus, [](Reward& reward, RewardSource) { BonusRewardsModel::Instance().AssignBonusReward(reward); })
PART_OF_USER_DATA(ActiveBonusRewards, ActiveBonusRewards)
