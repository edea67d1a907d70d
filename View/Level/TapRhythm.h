#pragma once

#include "Engine/Frame/Time.h"

// Who taps on and on hasn't seen that the next tap would cost something. So only a tap after a rest pays, longer than the one
// that people take between two draws.
class TapRhythm {
public:
    bool IsGoingOn() const { return Time::Now() - _last < SecondsOfRest; }
    // Asked once for each tap, and when what has been tapped gives way to something that costs.
    bool GoesOn() {
        bool goesOn = IsGoingOn();
        _last = Time::Now();
        return goesOn;
    }

private:
    static constexpr double SecondsOfRest = 1.5;

    double _last = -SecondsOfRest;
};
