#pragma once

#include "Utility/Vector.h"

class SceneObject;

// Who taps on and on at one place hasn't seen that the next tap would cost something. So only a tap after a rest pays, longer
// than the one that people take between two draws. Whatever was tapped there before counts, also on another screen.
class TapRhythm {
public:
    static bool HasRested(const Rect& area);
    // The tap that is being handled. One that comes too soon shakes what stands on the button.
    static bool Accepts(SceneObject& price);
    static bool Accepts(SceneObject& price, const Rect& area);  // where all taps are a row
};
