#include "Model/Rewards/RewardHandler.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Settings/Economy/ChestSettings.h"

// Gives this reward to the player. A bundle consists of several rewards, and a chest contains random ones: the player gets them, too.
void Reward::Assign(RewardSource rewardSource) {
    auto kind = RewardKind::Of(RewardType);
    auto giveToPlayer = FindRewardHandler(kind.family);
    if (giveToPlayer)
        giveToPlayer(*this, rewardSource);

    auto partsOfBundle = Unpack();
    for (auto& part : partsOfBundle)
        part.Assign(rewardSource);
    CurrencyAnalyticsUtil::TrackCurrencyChange(*this, rewardSource);

    bool isChest = kind.family == RewardFamily::Chest;
    if (isChest)
        Contents = ChestSettings::Instance().GetRewardsForChest(RewardType);
    for (auto& reward : Contents)
        reward.Assign(rewardSource);
}
