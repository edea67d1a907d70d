#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

// A bar or button that slides out of the picture and back, so that the room is seen.
class AreaPrepareRevealAnimation : public Component {
public:
    Vector2 animationDiff;  // from its place to where it can't be seen
    float animationDuration = 0.4f;

    void HideAnimation() { SlideTo(_place + animationDiff); }
    void ReturnAnimation() { SlideTo(_place); }
    void DoInstantHide() { PutTo(_place + animationDiff); }
    void DoInstantReturn() { PutTo(_place); }
    void StopAnimation() { _slide.Kill(); }

private:
    void OnCreated() override { _place = Object().AnchoredPosition(); }  // right for every size of the screen
    void SlideTo(Vector2 place);
    void PutTo(Vector2 place);

    Vector2 _place;
    Tween _slide;
};
