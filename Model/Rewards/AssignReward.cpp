#include "Model/Rewards/RewardHandler.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Settings/Economy/ChestSettings.h"

void Reward::Assign(RewardSource rewardSource) {
    auto kind = RewardKind::Of(RewardType);
    if (auto giveToPlayer = FindRewardHandler(kind.family))
        giveToPlayer(*this, rewardSource);

    for (auto& part : Unpack())
        part.Assign(rewardSource);
    CurrencyAnalyticsUtil::TrackCurrencyChange(*this, rewardSource);

    if (kind.family == RewardFamily::Chest)
        Contents = ChestSettings::Instance().GetRewardsForChest(RewardType);
    for (auto& reward : Contents)
        reward.Assign(rewardSource);
}
