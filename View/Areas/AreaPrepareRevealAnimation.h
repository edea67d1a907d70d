#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

// Slides a bar or button out of the screen and back, so that the room can be seen.
class AreaPrepareRevealAnimation : public Component {
public:
    Vector2 animationDiff;  // offset from the place in the template to a place outside the screen
    float animationDuration = 0.4f;

    void HideAnimation() { SlideTo(_place + animationDiff); }
    void ReturnAnimation() { SlideTo(_place); }
    void DoInstantHide() { PutTo(_place + animationDiff); }
    void DoInstantReturn() { PutTo(_place); }
    void StopAnimation() { _slide.Kill(); }

private:
    void OnCreated() override { _place = Object().AnchoredPosition(); }  // relative to the anchor, so it is right for every screen size
    void SlideTo(Vector2 place);
    void PutTo(Vector2 place);

    Vector2 _place;
    Tween _slide;
};
