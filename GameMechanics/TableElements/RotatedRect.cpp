#include "GameMechanics/TableElements/RotatedRect.h"

#include <algorithm>
#include <cmath>

namespace {
struct Turn {
    explicit Turn(float radians) : to(RotatedRect::DirectionOf(radians)) {}

    Vector2 operator()(Vector2 point, Vector2 pivot) const {
        float x = point.x - pivot.x, y = point.y - pivot.y;
        return {pivot.x + x * to.x - y * to.y, pivot.y + y * to.x + x * to.y};
    }

    Vector2 to;
};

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
    Vector2 origin{width / 2, height / 2};
    Turn turn(rotation);
    _upperLeft = turn({x, y}, {x + origin.x, y + origin.y});
    _upperRight = turn({x + width, y}, {x + width - origin.x, y + origin.y});
    _lowerLeft = turn({x, y + height}, {x + origin.x, y + height - origin.y});
    _lowerRight = turn({x + width, y + height}, {x + width - origin.x, y + height - origin.y});
}

RotatedRect RotatedRect::Around(Vector3 centre, Vector2 size, float rotation) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y, rotation};
}

bool RotatedRect::Intersects(const RotatedRect& other) const {
    const Vector2 axes[] = {_upperRight - _upperLeft, _upperRight - _lowerRight, other._upperLeft - other._lowerLeft,
                            other._upperLeft - other._upperRight};
    for (auto axis : axes) {
        float a[] = {Project(other._upperLeft, axis), Project(other._upperRight, axis), Project(other._lowerLeft, axis),
                     Project(other._lowerRight, axis)};
        float b[] = {Project(_upperLeft, axis), Project(_upperRight, axis), Project(_lowerLeft, axis), Project(_lowerRight, axis)};
        float aMin = *std::min_element(a, a + 4), aMax = *std::max_element(a, a + 4);
        float bMin = *std::min_element(b, b + 4), bMax = *std::max_element(b, b + 4);
        bool touches = (bMin <= aMax && aMax <= bMax) || (aMax >= bMax && aMin <= bMax);
        if (!touches)
            return false;
    }
    return true;
}

// Rotates the point back, to compare it with an upright rectangle.
bool RotatedRect::Contains(Vector2 point) const {
    Vector2 centre{_min.x + _size.x / 2, _min.y + _size.y / 2};
    float dx = point.x - centre.x, dy = point.y - centre.y;
    double sine = std::sin(static_cast<double>(-_rotation)), cosine = std::cos(static_cast<double>(-_rotation));
    float x = centre.x + static_cast<float>(cosine * dx - sine * dy);
    float y = centre.y + static_cast<float>(sine * dx + cosine * dy);
    return _min.x <= x && x <= _min.x + _size.x && _min.y <= y && y <= _min.y + _size.y;
}
