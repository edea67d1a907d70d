#include "View/Rewards/RewardFlyingGrid.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(RewardFlyingGrid, Component, myGrid)

void RewardFlyingGrid::Initialize(const Rewards& rewards, float rewardWidth) {
    constexpr Vector3 Up{0, 150, 0};
    myGrid->cellSize = {rewardWidth, rewardWidth};
    float i = 0;
    for (auto& reward : rewards) {
        auto cell = RewardRenderer::Make(reward, Object());
        if (!cell)
            continue;
        // Each gift has a parent in the grid, so that it can move freely.
        auto place = SceneObject::Create("MyProperParent", Object());
        auto& flying = cell->Object();
        flying.SetParent(place, Keep::LocalPose);
        flying.SetSize({rewardWidth, rewardWidth});
        flying.SetLocalPosition(Up);
        flying.SetLocalScale(0);
        Tween::Scale(flying, 1, 0.5f).Delay(i * 0.2f);
        AudioManager::Instance().PlaySfx("claim_reward");
        TweenExtensions::DoFullAlpha(flying, 0, 0.5f, -1, Ease::Linear, 1.75f);
        Tween::LocalMove(flying, Up * 2, 1).Delay(1.5f + i * 0.1f).OnComplete({*place, [place] { place->Destroy(); }});
        ++i;
    }
}

void RewardFlyingGrid::OnLateUpdate() {
    if (Object().ChildCount() == 0)
        Object().Destroy();
}
