#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Records/Rewards/Reward.h"

// Gifts that appear in a grid, rise and fade. Destroys itself with the last of them. Created by RewardViewUtility::FlyMultipleRewards.
class RewardFlyingGrid : public Component {
public:
    Ref<CustomGridLayoutGroup> myGrid;

    void Initialize(const Rewards& rewards, float rewardWidth);

private:
    void OnLateUpdate() override;
};
