#pragma once

#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"
#include "View/Rewards/CollectingEffectController.h"

// The league at home. It beats like a heart until the player joins; then it shows place and time, and points fly to it. It
// takes the place of the button to build mode once every room is finished.
class SolitaireLeagueBtnController : public Component {
public:
    Ref<CollectingEffectController> pointCollector;
    Ref<Label> rankLabel, timeLabel;  // each on a plate of its own

    void StartFlyingAnimation(int32_t points) { pointCollector->CollectItem(points); }

private:
    void OnCreated() override;
    void OnEnabled() override { UpdateView(); }
    void UpdateView();
    void UpdateTime();
    void UpdatePulse();
    void OnClick();

    Tween _scaleSequence;
};
