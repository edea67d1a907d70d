#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

// Slides a bar or button out of the screen and back, so that the room can be seen.
class AreaPrepareRevealAnimation : public Component {
public:
    Vector2 animationDiff;  // offset from the place in the template to a place outside the screen
    float animationDuration = 0.4f;

    void HideAnimation() { SlideTo(_positionInTemplate + animationDiff); }
    void ReturnAnimation() { SlideTo(_positionInTemplate); }
    void DoInstantHide() { MoveInstantlyTo(_positionInTemplate + animationDiff); }
    void DoInstantReturn() { MoveInstantlyTo(_positionInTemplate); }
    void StopAnimation() { _slide.Kill(); }

private:
    // The position is relative to the anchor, so it is right for every screen size.
    void OnCreated() override { _positionInTemplate = Object().AnchoredPosition(); }
    void SlideTo(Vector2 position);
    void MoveInstantlyTo(Vector2 position);

    Vector2 _positionInTemplate;
    Tween _slide;
};
