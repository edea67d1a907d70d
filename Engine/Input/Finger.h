#pragma once

#include "Utility/Vector.h"

#include <optional>

class SceneObject;

// A finger that looks before it taps: for whoever plays by itself.
struct Finger {
    // Where it would reach the object or something on it. Nowhere while touches are off, or while something else lies over it.
    static std::optional<Vector2> FindPlaceOn(const SceneObject& object);
    static bool Tap(const SceneObject& object);  // false: it can't be reached
};
