#pragma once

#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"
#include "View/Rewards/CollectingEffectController.h"

// The button of the Garden League, a competition, on the home screen. It pulses until the player joins. Then it shows the player's rank and
// the remaining time, and points fly to it. When all rooms are finished, it replaces the button for furnishing rooms.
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
