#pragma once

#include "Utility/Vector.h"

// The rectangle of an element on the table, rotated around its centre. These rectangles decide which elements cover each other, so every
// calculation must be rounded in the same way on every device.
class RotatedRect {
public:
    RotatedRect() = default;
    // x and y are the lower left corner before the rotation, which is in radians, counterclockwise.
    RotatedRect(float x, float y, float width, float height, float rotation);
    static RotatedRect Around(Vector3 centre, Vector2 size, float rotation);
    static Vector2 DirectionOf(float radians);  // unit vector at this angle

    bool Intersects(const RotatedRect& other) const;  // true also if only their edges touch
    bool Contains(Vector2 point) const;

private:
    Vector2 _min, _size;  // before the rotation
    float _rotation = 0;
    Vector2 _upperLeft, _upperRight, _lowerLeft, _lowerRight;
};
