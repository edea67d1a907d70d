#pragma once

#include "Utility/Record.h"

#include <cstdint>

// Easing functions: how a tween gets from its start to its end. OutQuad is the default.
ENUM(Ease, uint8_t, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
     InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack,
     InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

// Returns the progress at a time from 0 to 1. The progress is 0 at time 0 and 1 at time 1, but may leave this range in between.
float Eased(Ease ease, float time);

// A point of a Curve: the value at a certain time, and the slopes before and after it. A straight line needs its slope at both ends.
struct CurveKey {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    RECORD(CurveKey, time, value, inTangent, outTangent)
};

struct Curve {
    std::vector<CurveKey> keys;
    RECORD(Curve, keys)

    float At(float time) const;  // constant before the first key and after the last one
};
