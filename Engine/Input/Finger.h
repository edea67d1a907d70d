#pragma once

#include "Utility/Vector.h"

#include <optional>

class SceneObject;

// Finds out whether a finger can reach an object, and taps it there like a player.
struct Finger {
    // Returns a place where a tap hits the object or something on it. Returns nothing
    // while touches are disabled or if something else covers the object.
    static std::optional<Vector2> FindTapPoint(const SceneObject& object);
    static bool Tap(const SceneObject& object);  // false if the object can't be reached
};
