#pragma once

#include "Utility/Vector.h"

// The rectangle of an element on the table, turned about its centre. What covers what follows from it, so every step is
// rounded the same way on every device.
class RotatedRect {
public:
    RotatedRect() = default;
    // x and y are the lower left corner before turning; radians against the clock.
    RotatedRect(float x, float y, float width, float height, float rotation);
    static RotatedRect Around(Vector3 centre, Vector2 size, float rotation);
    static Vector2 DirectionOf(float radians);  // to the right, turned so far

    bool Intersects(const RotatedRect& other) const;  // touching edges count
    bool Contains(Vector2 point) const;

private:
    Vector2 _min, _size;  // before turning
    float _rotation = 0;
    Vector2 _upperLeft, _upperRight, _lowerLeft, _lowerRight;
};
