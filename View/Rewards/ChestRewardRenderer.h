#pragma once

#include "View/Rewards/RewardRenderer.h"

// A chest. A tap on it shows what is in it.
class ChestRewardRenderer : public RewardRenderer {
public:
    // Lets the contents of the chest fly, without these delays.
    void FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) override;

private:
    void OnChestClicked();
};
