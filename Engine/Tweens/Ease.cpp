#include "Engine/Tweens/Ease.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr float Pi = std::numbers::pi_v<float>;

// The easing functions in the order of Ease, which has each of them in three forms.
enum Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

// Returns the height of a ball that falls from 1 to 0 and bounces three times, with the time running backwards.
float InBounce(float t) {
    struct Arc {
        float endTime, topTime;
        float missingHeight;  // how far below 1 the top of this arc is
    };
    constexpr float NoEnd = 9;  // later than the animation ends
    constexpr Arc Arcs[] = {
        {1 / 2.75f, 0, 0}, {2 / 2.75f, 1.5f / 2.75f, 0.75f}, {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}, {NoEnd, 2.625f / 2.75f, 0.984375f}};
    constexpr float HalfGravity = 2.75f * 2.75f;  // so that the first fall, from 1 to 0, takes 1 / 2.75

    float time = 1 - t;
    for (auto& arc : Arcs)
        if (time < arc.endTime)
            return 1 - (HalfGravity * (time - arc.topTime) * (time - arc.topTime) + arc.missingHeight);
    return 0;
}

// Computes the "in" form of an easing function. The "out" and "in-out" forms are derived from it by mirroring.
float In(int family, float t) {
    switch (family) {
    case Sine: return 1 - std::cos(t * Pi / 2);
    case Quad: return t * t;
    case Cubic: return t * t * t;
    case Quart: return t * t * t * t;
    case Quint: return t * t * t * t * t;
    case Expo: return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case Circ: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case Back: return t * t * (2.70158f * t - 1.70158f);
    case Elastic: return t <= 0 || t >= 1 ? t : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * 2 * Pi / 3);
    default: return InBounce(t);
    }
}
}  // namespace

// Converts an even progress so that it begins slowly ("in"), ends slowly ("out") or both.
float Eased(Ease ease, float t) {
    if (ease == Ease::Linear)
        return t;

    int index = static_cast<int>(ease) - 1;
    int family = index / 3;
    int form = index % 3;
    if (form == 0)  // in
        return In(family, t);
    if (form == 1)  // out
        return 1 - In(family, 1 - t);
    return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
}

// Returns the value of the curve at this time. Before its first key and after its last one, the curve is flat.
float Curve::At(float time) const {
    if (keys.empty())
        return 0;
    if (time <= keys.front().time)
        return keys.front().value;

    for (size_t i = 1; i < keys.size(); ++i) {
        auto& from = keys[i - 1];
        auto& to = keys[i];
        if (time > to.time)
            continue;
        float length = to.time - from.time;
        if (length <= 0)
            return to.value;

        // A cubic Hermite spline between the two keys.
        float t = (time - from.time) / length;
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * from.outTangent * length + (3 * t2 - 2 * t3) * to.value +
               (t3 - t2) * to.inTangent * length;
    }
    return keys.back().value;
}
