#include "Engine/Tweens/TweenExtensions.h"

#include "Engine/Effects/ImageEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RectMask.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/SceneObject.h"

#include <algorithm>
#include <memory>

Tween TweenExtensions::DOFullScale(Ref<SceneObject> object, Vector3 to, float up, float down, float delay) {
    return DoFullScale(object, to, {1, 1, 1}, up, down, delay);
}

Tween TweenExtensions::DoFullScale(Ref<SceneObject> object, Vector3 pop, Vector3 end, float up, float down, float delay) {
    return Tween::Sequence()
        .Append(Tween::Scale(object, pop, up).Ease(Ease::OutSine))
        .Append(Tween::Scale(object, end, down).Ease(Ease::InSine))
        .Delay(delay);
}

#define NUMBER_TWEEN(Name, Class, member)                                                                      \
    Tween TweenExtensions::Name(Ref<Class> target, float to, float duration) {                                 \
        return Tween::Value(                                                                                   \
            target, [](Class& t) { return t.member; }, [](Class& t, float v) { t.member = v; }, to, duration); \
    }
NUMBER_TWEEN(DOSafeFade, Graphic, colour.a)
NUMBER_TWEEN(DoGroupFade, CanvasGroup, alpha)
NUMBER_TWEEN(DoFill, AtlasImage, fillAmount)
NUMBER_TWEEN(DoEffectFactor, ImageEffect, effectFactor)
NUMBER_TWEEN(DOPreferredWidth, LayoutElement, preferredWidth)
NUMBER_TWEEN(DoSafePreferredHeight, LayoutElement, preferredHeight)
NUMBER_TWEEN(DoDistance, RadialLayout, distance)
NUMBER_TWEEN(DoStartAngle, RadialLayout, startAngle)
NUMBER_TWEEN(DoMinAngle, RadialLayout, minAngle)
NUMBER_TWEEN(DoMaxAngle, RadialLayout, maxAngle)
#undef NUMBER_TWEEN

static void Pack(const Padding& padding, float* numbers) {
    numbers[0] = padding.left, numbers[1] = padding.top, numbers[2] = padding.right, numbers[3] = padding.bottom;
}
static void Unpack(const float* numbers, Padding& padding) { padding = {numbers[0], numbers[1], numbers[2], numbers[3]}; }

Tween TweenExtensions::DoPadding(Ref<RectMask> mask, Padding padding, float duration) {
    return Tween::Value(
        mask, [](RectMask& m) { return m.padding; }, [](RectMask& m, Padding p) { m.padding = p; }, padding, duration);
}

Tween TweenExtensions::DoSlide(Ref<Slider> slider, float value, float duration) {
    return Tween::Value(
        slider, [](Slider& s) { return s.Value(); }, [](Slider& s, float v) { s.SetValue(v); }, value, duration);
}

void TweenExtensions::DoFullAlpha(Ref<SceneObject> object, float alpha, float duration, float initialAlpha, Ease ease, float delay) {
    if (!object)
        return;
    for (auto& graphic : object->FindAllInSubtree<Graphic>()) {
        if (initialAlpha >= 0)
            graphic->SetAlpha(initialAlpha);
        DOSafeFade(graphic, alpha, duration).Ease(ease).Delay(delay);
    }
}

void TweenExtensions::StopAllAlphaAnimations(Ref<SceneObject> object) {
    if (object)
        for (auto& graphic : object->FindAllInSubtree<Graphic>())
            Tween::KillAll(*graphic);
}

namespace {
// Functions that move an object on single axes. A jump needs them, because the height changes at another pace than the other axes.
struct Axes {
    Tween (*moveX)(Ref<SceneObject>, float, float) = &Tween::MoveX;
    Tween (*moveY)(Ref<SceneObject>, float, float) = &Tween::MoveY;
    Tween (*moveZ)(Ref<SceneObject>, float, float) = &Tween::MoveZ;
    Tween (*move)(Ref<SceneObject>, Vector3, float) = &Tween::Move;
};
constexpr Axes WorldAxes, LocalAxes{&Tween::LocalMoveX, &Tween::LocalMoveY, &Tween::LocalMoveZ, &Tween::LocalMove};

Tween ProperJump(const Axes& axes, Ref<SceneObject> object, Vector3 to, float power, int hops, float jumpDuration, float landingDuration) {
    auto sequence = Tween::Sequence();
    if (object)
        sequence.On(*object);
    if (power <= 0)
        return sequence.Append(axes.move(object, to, landingDuration).Ease(Ease::Linear));
    int halves = std::max(1, hops) * 2;
    auto height = Tween::Sequence()
                      .Append(axes.moveY(object, power, jumpDuration / static_cast<float>(halves)).Relative().Loop(halves, LoopKind::Yoyo))
                      .Append(axes.moveY(object, to.y, landingDuration));
    float whole = jumpDuration + landingDuration;
    return sequence.Append(axes.moveX(object, to.x, whole).Ease(Ease::Linear))
        .Join(axes.moveZ(object, to.z, whole).Ease(Ease::Linear))
        .Join(height);
}
}  // namespace

Tween TweenExtensions::DoProperLocalJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jump, float landing) {
    return ProperJump(LocalAxes, object, to, power, hops, jump, landing);
}
Tween TweenExtensions::DoProperJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jump, float landing) {
    return ProperJump(WorldAxes, object, to, power, hops, jump, landing);
}

Tween TweenExtensions::DoDynamicMove(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float duration) {
    if (!object)
        return Tween::Run(duration, nullptr);
    Vector3 last = target ? target->Position() : from;
    struct Way {
        Ref<SceneObject> object, target;
        Vector3 from, last;
    };
    auto way = std::make_unique<Way>(Way{object, target, from, last});
    return Tween::Run(duration,
                      Callback<float>(*object,
                                      [way = std::move(way)](float progress) {
                                          if (way->target)
                                              way->last = way->target->Position();
                                          way->object->SetPosition(way->from + (way->last - way->from) * std::clamp(progress, 0.0f, 1.0f));
                                      }))
        .On(*object);
}

Tween TweenExtensions::DoDynamicJump(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float power, int hops,
                                     float duration) {
    if (!object)
        return Tween::Run(duration, nullptr);
    struct Way {
        Ref<SceneObject> object, target;
        Vector3 from, last;
        float power, hops, startY = 0, startZ = 0, endZ;
        bool hasBegun = false;
    };
    auto way =
        std::make_unique<Way>(Way{object, target, from, target ? target->Position() : from, power, static_cast<float>(std::max(1, hops))});
    way->endZ = way->last.z;
    return Tween::Run(duration,
                      Callback<float>(
                          *object,
                          [way = std::move(way)](float progress) {
                              if (!std::exchange(way->hasBegun, true)) {
                                  way->startY = way->object->Position().y;
                                  way->startZ = way->object->Position().z;
                              }
                              if (way->target)
                                  way->last = way->target->Position();
                              float half = progress * way->hops * 2;
                              float up = half - std::floor(half);
                              float hop = progress >= 1 ? 0 : way->power * Eased(Ease::OutQuad, static_cast<int>(half) % 2 ? 1 - up : up);
                              way->object->SetPosition({way->from.x + (way->last.x - way->from.x) * progress,
                                                        way->startY + hop + (way->last.y - way->startY) * Eased(Ease::OutQuad, progress),
                                                        way->startZ + (way->endZ - way->startZ) * progress});
                          }))
        .Ease(Ease::Linear)
        .On(*object);
}

namespace {
Tween Counting(const Trackable& owner, int from, int to, int lastTold, float duration, Callback<int> callback) {
    struct Count {
        Callback<int> callback;
        int from, to, last;
    };
    auto count = std::make_unique<Count>(Count{std::move(callback), from, to, lastTold});
    return Tween::Run(duration, Callback<float>(const_cast<Trackable&>(owner),
                                                [count = std::move(count)](float progress) {
                                                    int value = count->from + static_cast<int>(std::lround(
                                                                                  static_cast<float>(count->to - count->from) * progress));
                                                    if (value != std::exchange(count->last, value))
                                                        count->callback(value);
                                                }))
        .On(owner);
}
}  // namespace

Tween TweenExtensions::AnimateProgress(const Trackable& owner, int from, int to, float duration, Callback<int> callback) {
    return Counting(owner, from, to, INT32_MIN, duration, std::move(callback));
}

Tween TweenExtensions::DoCountdown(const Trackable& owner, int counter, float duration, Callback<int> callback) {
    return Counting(owner, 0, counter, 0, duration, std::move(callback));
}
