#pragma once

#include "Utility/Vector.h"

class SceneObject;

// Players who tap quickly at one place may not notice that the next tap costs something. So a button that spends something accepts a tap
// only after a pause. This pause is longer than the usual pause between two draws of cards. Earlier taps at that place count even if they
// belonged to another screen.
class RapidTapFilter {
public:
    static bool HasNoRecentTap(const Rect& area);
    // Returns whether the tap that is being handled may spend something. If it came too soon, shakes `price`.
    static bool Accepts(SceneObject& price);
    static bool Accepts(SceneObject& price, const Rect& area);  // refuses the tap after a recent tap anywhere in this area
};
