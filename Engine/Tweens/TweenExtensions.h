#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Layout/RadialLayout.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Tweens/Tween.h"

class AtlasImage;
class CanvasGroup;
class ImageEffect;
class RectMask;
class Slider;

// Animations that many screens use, built from simple tweens.
class TweenExtensions {
public:
    // Animate to a first scale, and then back to 1 or to endScale.
    static Tween DOFullScale(Ref<SceneObject> object, Vector3 to, float upscaleDuration, float downscaleDuration, float delay = 0);
    static Tween DoFullScale(Ref<SceneObject> object, Vector3 popScale, Vector3 endScale, float upscaleDuration, float downscaleDuration,
                             float delay = 0);

    // Fade one graphic, everything in a CanvasGroup, or all active graphics on an object and below it, each with its own tween.
    static Tween DOSafeFade(Ref<Graphic> graphic, float alpha, float duration);
    static Tween DoGroupFade(Ref<CanvasGroup> group, float alpha, float duration);
    static void DoFullAlpha(Ref<SceneObject> object, float alpha, float duration, float initialAlpha = -1, Ease ease = Ease::OutQuad,
                            float delay = 0);
    static void StopAllAlphaAnimations(Ref<SceneObject> object);

    static Tween DoFill(Ref<AtlasImage> image, float amount, float duration);
    static Tween DoEffectFactor(Ref<ImageEffect> effect, float factor, float duration);
    static Tween DoPadding(Ref<RectMask> mask, Padding padding, float duration);
    static Tween DoSlide(Ref<Slider> slider, float value, float duration);

    static Tween DOPreferredWidth(Ref<LayoutElement> element, float width, float duration);
    static Tween DoSafePreferredHeight(Ref<LayoutElement> element, float height, float duration);

    static Tween DoDistance(Ref<RadialLayout> layout, float distance, float duration);
    static Tween DoStartAngle(Ref<RadialLayout> layout, float angle, float duration);
    static Tween DoMinAngle(Ref<RadialLayout> layout, float angle, float duration);
    static Tween DoMaxAngle(Ref<RadialLayout> layout, float angle, float duration);

    // Move x and z evenly during the whole time. Meanwhile the object hops at its old height
    // for jumpDuration, and then moves to its final height in landingDuration.
    static Tween DoProperLocalJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jumpDuration, float landingDuration);
    static Tween DoProperJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jumpDuration, float landingDuration);

    // Move to a target that may itself be moving. If the target is destroyed, the object moves to the target's last position.
    static Tween DoDynamicMove(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float duration);
    static Tween DoDynamicJump(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float power, int hops, float duration);

    // Count up or down and call the callback with each new number. DoCountdown counts from 0 to `counter`, without reporting the 0.
    static Tween DoCountdown(const Trackable& owner, int counter, float duration, Callback<int> callback);
    static Tween AnimateProgress(const Trackable& owner, int from, int to, float duration, Callback<int> callback);
};
