#pragma once

#include "View/Rewards/RewardRenderer.h"

// Shows a reward chest. A tap on it shows what it contains.
class ChestRewardRenderer : public RewardRenderer {
public:
    // Ignores both delays: the contents of the chest start to fly at once.
    void FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) override;

private:
    void OnChestClicked();
};
