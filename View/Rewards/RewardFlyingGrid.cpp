#include "View/Rewards/RewardFlyingGrid.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(RewardFlyingGrid, Component, myGrid)

// Shows gifts in a grid, for example the contents of a chest. They appear and rise one after the other, and all fade together.
void RewardFlyingGrid::Initialize(const Rewards& rewards, float rewardWidth) {
    constexpr Vector3 Up{0, 150, 0};
    myGrid->cellSize = {rewardWidth, rewardWidth};

    float index = 0;
    for (auto& reward : rewards) {
        auto cell = RewardRenderer::Make(reward, Object());
        if (!cell)
            continue;

        // Each gift has a parent in the grid, so that it can move freely.
        auto parent = SceneObject::Create("MyProperParent", Object());
        auto& gift = cell->Object();
        gift.SetParent(parent, Keep::LocalPose);
        gift.SetSize({rewardWidth, rewardWidth});
        gift.SetLocalPosition(Up);

        gift.SetLocalScale(0);
        Tween::Scale(gift, 1, 0.5f).Delay(index * 0.2f);
        AudioManager::Instance().PlaySfx("claim_reward");
        constexpr float CurrentAlpha = -1;  // starts with the alpha that each image has
        TweenExtensions::DoFullAlpha(gift, 0, 0.5f, CurrentAlpha, Ease::Linear, 1.75f);
        Tween::LocalMove(gift, Up * 2, 1).Delay(1.5f + index * 0.1f).OnComplete({*parent, [parent] { parent->Destroy(); }});
        ++index;
    }
}

// Disappears together with the last gift.
void RewardFlyingGrid::OnLateUpdate() {
    if (Object().ChildCount() == 0)
        Object().Destroy();
}
