#include "Engine/Tweens/Ease.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr float Pi = std::numbers::pi_v<float>;

// Computes the "in" form of an easing function. The "out" and "in-out" forms are derived from it by mirroring.
float In(int family, float t) {
    switch (family) {
    case 0: return 1 - std::cos(t * Pi / 2);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    case 5: return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case 6: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case 7: return t * t * (2.70158f * t - 1.70158f);
    case 8: return t <= 0 || t >= 1 ? t : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * 2 * Pi / 3);
    default: {
        float rest = 1 - t;
        for (auto [until, middle, height] : {std::array{1 / 2.75f, 0.0f, 0.0f},
                                             {2 / 2.75f, 1.5f / 2.75f, 0.75f},
                                             {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f},
                                             {9.0f, 2.625f / 2.75f, 0.984375f}})
            if (rest < until)
                return 1 - (7.5625f * (rest - middle) * (rest - middle) + height);
        return 0;
    }
    }
}
}  // namespace

float Eased(Ease ease, float t) {
    if (ease == Ease::Linear)
        return t;
    int index = static_cast<int>(ease) - 1;
    int family = index / 3;
    switch (index % 3) {
    case 0: return In(family, t);
    case 1: return 1 - In(family, 1 - t);
    default: return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
    }
}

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
        float t = (time - from.time) / length;
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * from.outTangent * length + (3 * t2 - 2 * t3) * to.value +
               (t3 - t2) * to.inTangent * length;
    }
    return keys.back().value;
}
