#include "View/Rewards/ChestRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/Economy/ChestSettings.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(ChestRewardRenderer, RewardRenderer, OnChestClicked)

void ChestRewardRenderer::FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) {
    constexpr float CellWidth = 125;
    RewardViewUtility::FlyMultipleRewards(ChestSettings::Instance().GetRewardsForChest(Reward.RewardType), holder, Object(), CellWidth);
}

void ChestRewardRenderer::OnChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(ChestSettings::Instance().GetRewardsForChest(Reward.RewardType), picture->Object(),
                                               TooltipPosition::Top);
}
