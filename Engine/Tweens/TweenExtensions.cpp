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

// Creates a tween that hops several times on the way to its target.
Tween CreateJump(const Axes& axes, Ref<SceneObject> object, Vector3 to, float hopHeight, int hops, float jumpDuration,
                 float landingDuration) {
    auto jump = Tween::Sequence();
    if (object)
        jump.On(*object);
    if (hopHeight <= 0)
        return jump.Append(axes.move(object, to, landingDuration).Ease(Ease::Linear));

    // The object hops at its old height, and then moves to its final height.
    int halfHops = std::max(1, hops) * 2;  // up and down again
    float halfHopDuration = jumpDuration / static_cast<float>(halfHops);
    auto vertical = Tween::Sequence();
    vertical.Append(axes.moveY(object, hopHeight, halfHopDuration).Relative().Loop(halfHops, LoopKind::Yoyo));
    vertical.Append(axes.moveY(object, to.y, landingDuration));

    // Meanwhile it moves evenly on the other axes.
    float totalDuration = jumpDuration + landingDuration;
    jump.Append(axes.moveX(object, to.x, totalDuration).Ease(Ease::Linear));
    jump.Join(axes.moveZ(object, to.z, totalDuration).Ease(Ease::Linear));
    jump.Join(vertical);
    return jump;
}
}  // namespace

Tween TweenExtensions::DoProperLocalJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jump, float landing) {
    return CreateJump(LocalAxes, object, to, power, hops, jump, landing);
}
Tween TweenExtensions::DoProperJump(Ref<SceneObject> object, Vector3 to, float power, int hops, float jump, float landing) {
    return CreateJump(WorldAxes, object, to, power, hops, jump, landing);
}

// Moves an object to a target that may itself be moving, such as a coin to its counter.
Tween TweenExtensions::DoDynamicMove(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float duration) {
    if (!object)
        return Tween::Run(duration, nullptr);

    struct Movement {
        Ref<SceneObject> object, target;
        Vector3 start, end;

        void Update(float progress) {
            if (target)
                end = target->Position();
            object->SetPosition(start + (end - start) * std::clamp(progress, 0.0f, 1.0f));
        }
    };
    // On the heap, because a Callback only stores lambdas of up to 48 bytes.
    auto movement = std::make_unique<Movement>(Movement{object, target, from, target ? target->Position() : from});
    auto update = [movement = std::move(movement)](float progress) { movement->Update(progress); };
    return Tween::Run(duration, Callback<float>(*object, std::move(update))).On(*object);
}

// Like DoDynamicMove(), but the object hops on its way.
Tween TweenExtensions::DoDynamicJump(Ref<SceneObject> object, Vector3 from, Ref<SceneObject> target, float power, int hops,
                                     float duration) {
    if (!object)
        return Tween::Run(duration, nullptr);

    struct Jump {
        Ref<SceneObject> object, target;
        Vector3 start, end;
        float power, hops;
        float endZ;  // where the target was at first
        float startY = 0, startZ = 0;
        bool hasBegun = false;

        void Update(float progress) {
            if (!hasBegun) {
                hasBegun = true;
                startY = object->Position().y;
                startZ = object->Position().z;
            }
            if (target)
                end = target->Position();

            float halfHops = progress * hops * 2;  // the first half goes up, the second one down
            float part = halfHops - std::floor(halfHops);
            bool isFalling = static_cast<int>(halfHops) % 2 != 0;
            float height = progress >= 1 ? 0 : power * Eased(Ease::OutQuad, isFalling ? 1 - part : part);
            object->SetPosition({start.x + (end.x - start.x) * progress,
                                 startY + height + (end.y - startY) * Eased(Ease::OutQuad, progress), startZ + (endZ - startZ) * progress});
        }
    };
    Vector3 end = target ? target->Position() : from;
    // On the heap, because a Callback only stores lambdas of up to 48 bytes.
    auto jump = std::make_unique<Jump>(Jump{object, target, from, end, power, static_cast<float>(std::max(1, hops)), end.z});
    auto update = [jump = std::move(jump)](float progress) { jump->Update(progress); };
    return Tween::Run(duration, Callback<float>(*object, std::move(update))).Ease(Ease::Linear).On(*object);
}

namespace {
// Calls the callback with each new whole number between `from` and `to`, but not with `previousValue` at the start.
Tween Counting(const Trackable& owner, int from, int to, int previousValue, float duration, Callback<int> callback) {
    struct Counter {
        Callback<int> callback;
        int from, to, value;

        void Update(float progress) {
            int newValue = from + static_cast<int>(std::lround(static_cast<float>(to - from) * progress));
            if (newValue == value)
                return;
            value = newValue;
            callback(newValue);
        }
    };
    // On the heap, because a Callback only stores lambdas of up to 48 bytes.
    auto counter = std::make_unique<Counter>(Counter{std::move(callback), from, to, previousValue});
    auto update = [counter = std::move(counter)](float progress) { counter->Update(progress); };
    // Callback takes no const owner, but only checks whether it still exists.
    return Tween::Run(duration, Callback<float>(const_cast<Trackable&>(owner), std::move(update))).On(owner);
}
}  // namespace

Tween TweenExtensions::AnimateProgress(const Trackable& owner, int from, int to, float duration, Callback<int> callback) {
    return Counting(owner, from, to, INT32_MIN, duration, std::move(callback));
}

Tween TweenExtensions::DoCountdown(const Trackable& owner, int counter, float duration, Callback<int> callback) {
    return Counting(owner, 0, counter, 0, duration, std::move(callback));
}
