#pragma once

#include "Engine/Scene/SceneObject.h"

// Compares the places of objects, in world coordinates.
class UIOverlap {
public:
    static bool IsPositionInsideRect(const SceneObject& object, Vector3 position);  // the upper and right edges don't count
    static bool Overlaps(const SceneObject& a, const SceneObject& b);               // false if only their edges touch
    static bool Contains(const SceneObject& outer, const SceneObject& inner);
    static bool Contains(const Rect& outer, const Rect& inner);
    static bool ContainsInclusive(const Rect& rect, Vector2 point);
    static Rect CreateRect(Vector2 position, Vector2 size) { return {position - size * 0.5f, position + size * 0.5f}; }
};
