#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Records/Rewards/Reward.h"

// Shows gifts that appear in a grid, rise and fade. Destroys itself after the last gift. Created by RewardViewUtility::FlyMultipleRewards.
class RewardFlyingGrid : public Component {
public:
    Ref<CustomGridLayoutGroup> myGrid;

    void Initialize(const Rewards& rewards, float rewardWidth);

private:
    void OnLateUpdate() override;
};
