#pragma once

#include "Utility/Record.h"

#include <cstdint>

// How a tween goes from its start to its end. OutQuad is what most things of the game do, and the default.
ENUM(Ease, uint8_t, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
     InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack,
     InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

// Time 0 to 1 in, progress out: 0 at 0 and 1 at 1, in between it may go beyond.
float Eased(Ease ease, float time);

// A curve that somebody drew: values at times, with the slopes there. A straight line has its own slope at both ends.
struct CurveKey {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    RECORD(CurveKey, time, value, inTangent, outTangent)
};

struct Curve {
    std::vector<CurveKey> keys;
    RECORD(Curve, keys)

    float At(float time) const;  // before the first key its value, behind the last key that one's
};
