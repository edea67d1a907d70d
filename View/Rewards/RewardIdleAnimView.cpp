#include "View/Rewards/RewardIdleAnimView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Random/Random.h"

COMPONENT(RewardIdleAnimView, Component)

// Lets a reward float gently up and down while it waits for the player. Each one moves at its own random pace.
void RewardIdleAnimView::Attach(Ref<RewardRenderer> reward) {
    auto& object = reward->Object();
    auto view = object.GetOrAdd<RewardIdleAnimView>();
    view->Stop();

    FreeRandom random;
    auto randomBetween = [&](float min, float max) { return min + (max - min) * static_cast<float>(random.NextDouble()); };
    float middle = object.LocalPosition().y;
    float distance = 0.07f * object.Size().y;
    view->_mySequence = Tween::Sequence();
    for (float y : {middle + distance, middle, middle - distance})
        view->_mySequence.Append(Tween::LocalMoveY(object, y, randomBetween(1, 1.6f)).Ease(Ease::Linear));
    view->_mySequence.AppendInterval(randomBetween(0.05f, 0.2f)).Loop(-1, LoopKind::Yoyo).On(*view);
}
