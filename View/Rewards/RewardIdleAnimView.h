#pragma once

#include "Engine/Tweens/Tween.h"
#include "View/Rewards/RewardRenderer.h"

// A reward that waits on a track or in a popup bobs gently.
class RewardIdleAnimView : public Component {
public:
    static void Attach(Ref<RewardRenderer> reward);
    void Stop() { _mySequence.Kill(); }

private:
    void OnDestroyed() override { Stop(); }

    Tween _mySequence;
};
