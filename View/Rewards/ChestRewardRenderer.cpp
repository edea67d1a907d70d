#include "View/Rewards/ChestRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/Economy/ChestSettings.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(ChestRewardRenderer, RewardRenderer, OnChestClicked)

// Instead of the chest, its contents rise and fade. They ignore both delays, and start at once.
void ChestRewardRenderer::FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) {
    constexpr float CellWidth = 125;
    auto& rewards = ChestSettings::Instance().GetRewardsForChest(Reward.RewardType);
    RewardViewUtility::FlyMultipleRewards(rewards, holder, Object(), CellWidth);
}

void ChestRewardRenderer::OnChestClicked() {
    auto& rewards = ChestSettings::Instance().GetRewardsForChest(Reward.RewardType);
    RewardContainerTooltip::ShowDefaultTooltip(rewards, picture->Object(), TooltipPosition::Top);
}
