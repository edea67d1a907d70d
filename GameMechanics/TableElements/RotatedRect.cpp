#include "GameMechanics/TableElements/RotatedRect.h"

#include <algorithm>
#include <cmath>

namespace {
// Rotates points around a pivot.
struct Rotation {
    explicit Rotation(float radians) : direction(RotatedRect::DirectionOf(radians)) {}

    Vector2 operator()(Vector2 point, Vector2 pivot) const {
        float x = point.x - pivot.x;
        float y = point.y - pivot.y;
        return {pivot.x + x * direction.x - y * direction.y, pivot.y + y * direction.x + x * direction.y};
    }

    Vector2 direction;
};

// Returns the position of the corner along the axis, in a unit that only depends on the axis.
float Project(Vector2 corner, Vector2 axis) {
    float t = (corner.x * axis.x + corner.y * axis.y) / (axis.x * axis.x + axis.y * axis.y);
    return axis.x * (axis.x * t) + axis.y * (axis.y * t);
}
}  // namespace

// Calculates with doubles and rounds the result: the last bits of float functions differ between libraries.
Vector2 RotatedRect::DirectionOf(float radians) {
    return {static_cast<float>(std::cos(static_cast<double>(radians))), static_cast<float>(std::sin(static_cast<double>(radians)))};
}

RotatedRect::RotatedRect(float x, float y, float width, float height, float rotation)
    : _min(x, y),
      _size(width, height),
      _rotation(rotation) {
    Vector2 half{width / 2, height / 2};
    Rotation rotate(rotation);
    _upperLeft = rotate({x, y}, {x + half.x, y + half.y});
    _upperRight = rotate({x + width, y}, {x + width - half.x, y + half.y});
    _lowerLeft = rotate({x, y + height}, {x + half.x, y + height - half.y});
    _lowerRight = rotate({x + width, y + height}, {x + width - half.x, y + height - half.y});
}

RotatedRect RotatedRect::Around(Vector3 centre, Vector2 size, float rotation) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y, rotation};
}

// Compares the rectangles along the sides of both. If there is a gap between them in one of these directions, they don't touch.
bool RotatedRect::Intersects(const RotatedRect& other) const {
    const Vector2 axes[] = {_upperRight - _upperLeft, _upperRight - _lowerRight, other._upperLeft - other._lowerLeft,
                            other._upperLeft - other._upperRight};
    for (auto axis : axes) {
        float others[] = {Project(other._upperLeft, axis), Project(other._upperRight, axis), Project(other._lowerLeft, axis),
                          Project(other._lowerRight, axis)};
        float own[] = {Project(_upperLeft, axis), Project(_upperRight, axis), Project(_lowerLeft, axis), Project(_lowerRight, axis)};
        float otherMin = *std::min_element(others, others + 4);
        float otherMax = *std::max_element(others, others + 4);
        float ownMin = *std::min_element(own, own + 4);
        float ownMax = *std::max_element(own, own + 4);

        // The same as the usual test, ownMin <= otherMax && otherMin <= ownMax.
        bool touches = (ownMin <= otherMax && otherMax <= ownMax) || (otherMax >= ownMax && otherMin <= ownMax);
        if (!touches)
            return false;
    }
    return true;
}

// Rotates the point back, to compare it with an upright rectangle.
bool RotatedRect::Contains(Vector2 point) const {
    Vector2 centre{_min.x + _size.x / 2, _min.y + _size.y / 2};
    float dx = point.x - centre.x;
    float dy = point.y - centre.y;
    double sine = std::sin(static_cast<double>(-_rotation));
    double cosine = std::cos(static_cast<double>(-_rotation));
    float x = centre.x + static_cast<float>(cosine * dx - sine * dy);
    float y = centre.y + static_cast<float>(sine * dx + cosine * dy);
    return _min.x <= x && x <= _min.x + _size.x && _min.y <= y && y <= _min.y + _size.y;
}
