#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/Living.h"

class RewardRenderer;
class SceneObject;

// Which cell shows what, and gifts that rise and fade where they are.
class RewardViewUtility {
public:
    // The template of the cell; null, with a line in the log, for kinds that have none.
    static const char* GetRenderer(RewardType type);
    static bool ShouldUnpack(const Reward& reward);  // shown as its parts
    // Whether a list must go through the popup, which hands album pieces on.
    static bool ForceRewardsPopup(const Rewards& rewards);

    // A copy of the cell, as large and at the same place, but below `holder`.
    static void ShowFlyingReward(RewardRenderer& original, Ref<SceneObject> holder, float alphaDelay, float moveDelay);
    // Rises and fades; gone at the end.
    static void Fly(Ref<SceneObject> reward, float alphaDelay, float moveDelay);
    // All of them, in a grid over the middle of `owner`, which may go meanwhile.
    static void FlyMultipleRewards(const Rewards& rewards, Ref<SceneObject> holder, const SceneObject& owner, float cellWidth);
};
