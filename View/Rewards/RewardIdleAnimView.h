#pragma once

#include "Engine/Tweens/Tween.h"
#include "View/Rewards/RewardRenderer.h"

// Moves a reward gently up and down while it waits for the player.
class RewardIdleAnimView : public Component {
public:
    static void Attach(Ref<RewardRenderer> reward);
    void Stop() { _mySequence.Kill(); }

private:
    void OnDestroyed() override { Stop(); }

    Tween _mySequence;
};
