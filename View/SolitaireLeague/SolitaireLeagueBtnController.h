#pragma once

#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"
#include "View/Rewards/CollectingEffectController.h"

// The button of the Garden League on the home screen. It pulses until the player joins. Then it shows the player's place and the time that
// is left, and points fly to it. It replaces the button to build mode when all rooms are finished.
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
