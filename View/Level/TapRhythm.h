#pragma once

#include "Engine/Frame/Time.h"

#include <utility>

// Who taps on and on hasn't seen that the next tap would cost something, so it takes a moment's rest to pay.
class TapRhythm {
public:
    // Asked once for each tap.
    bool GoesOn() { return Time::Now() - std::exchange(_last, Time::Now()) < 0.5; }

private:
    double _last = -1;
};
