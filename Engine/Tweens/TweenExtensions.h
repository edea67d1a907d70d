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

// The motions that many screens share, built from plain tweens.
class TweenExtensions {
public:
    // To a scale and then back to one, or to another end.
    static Tween DOFullScale(Ref<SceneObject> object, Vector3 to, float upscaleDuration, float downscaleDuration, float delay = 0);
    static Tween DoFullScale(Ref<SceneObject> object, Vector3 popScale, Vector3 endScale, float upscaleDuration, float downscaleDuration,
                             float delay = 0);

    // One graphic, all that a group holds, or all active graphics of an object and below, each with a tween of its own.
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

    // Sideways steadily for the whole time; hops in place, then settles to the end height in the landing time.
    static Tween DoProperLocalJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jumpDuration, float landingDuration);
    static Tween DoProperJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jumpDuration, float landingDuration);

    // Towards something that may move meanwhile; where it was last, once it has gone.
    static Tween DoDynamicMove(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float duration);
    static Tween DoDynamicJump(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float power, int hops, float duration);

    // Counts up; each new number is told once, 0 never.
    static Tween DoCountdown(const Living& owner, int counter, float duration, Callback<int> callback);
    static Tween AnimateProgress(const Living& owner, int from, int to, float duration, Callback<int> callback);
};
