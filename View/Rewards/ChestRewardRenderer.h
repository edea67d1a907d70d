#pragma once

#include "View/Rewards/RewardRenderer.h"

// A chest. A tap on it shows what is in it.
class ChestRewardRenderer : public RewardRenderer {
public:
    void FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) override;  // what is in it flies, at once

private:
    void OnChestClicked();
};
