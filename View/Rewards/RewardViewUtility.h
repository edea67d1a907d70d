#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/Trackable.h"

class RewardRenderer;
class SceneObject;

// Finds the cell for a reward, and lets gifts rise and fade where they are.
class RewardViewUtility {
public:
    // Returns the template of the cell. Returns null, and logs an error, for kinds that have none.
    static const char* GetRenderer(RewardType type);
    static bool ShouldUnpack(const Reward& reward);  // true for a pack, whose parts are shown instead
    // Returns true if the rewards contain an album pack. Then show them in a RewardsPopup, which opens the pack afterwards.
    static bool ForceRewardsPopup(const Rewards& rewards);

    // Lets a copy of the cell rise and fade, with the same size and place but as a child of `holder`.
    static void ShowFlyingReward(RewardRenderer& original, Ref<SceneObject> holder, float alphaDelay, float moveDelay);
    // Lets the object rise and fade, then destroys it.
    static void Fly(Ref<SceneObject> reward, float alphaDelay, float moveDelay);
    // Lets all rewards rise and fade in a grid over the middle of `owner`, which may be destroyed meanwhile.
    static void FlyMultipleRewards(const Rewards& rewards, Ref<SceneObject> holder, const SceneObject& owner, float cellWidth);
};
