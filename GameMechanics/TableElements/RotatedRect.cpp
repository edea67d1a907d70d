#include "GameMechanics/TableElements/RotatedRect.h"

#include <algorithm>
#include <cmath>

namespace {
// Sine and cosine are computed exactly and then rounded: their last bits differ between libraries otherwise.
struct Turn {
    explicit Turn(float radians) : sine(static_cast<float>(std::sin(static_cast<double>(radians)))), cosine(static_cast<float>(std::cos(static_cast<double>(radians)))) {}

    Vector2 operator()(Vector2 point, Vector2 pivot) const {
        float x = point.x - pivot.x, y = point.y - pivot.y;
        return {pivot.x + x * cosine - y * sine, pivot.y + y * cosine + x * sine};
    }

    float sine, cosine;
};

struct Span {
    float min, max;
};

// Where four corners fall on an axis. All four in step, so that they are divided at once.
Span Project(const float (&x)[4], const float (&y)[4], Vector2 axis) {
    float length = axis.x * axis.x + axis.y * axis.y;
    float places[4];
    for (int i = 0; i < 4; ++i) {
        float t = (x[i] * axis.x + y[i] * axis.y) / length;
        places[i] = axis.x * (axis.x * t) + axis.y * (axis.y * t);
    }
    return {std::min(std::min(places[0], places[1]), std::min(places[2], places[3])),
            std::max(std::max(places[0], places[1]), std::max(places[2], places[3]))};
}
}  // namespace

RotatedRect::RotatedRect(float x, float y, float width, float height, float rotation) : _min(x, y), _size(width, height) {
    Vector2 origin{width / 2, height / 2};
    Turn turn(rotation);
    constexpr float Far = 100000;
    _isUpright = rotation == 0 && width >= 1 && height >= 1 && width < Far && height < Far && std::abs(x) < Far && std::abs(y) < Far;
    auto put = [&](Corner corner, Vector2 place) {
        _corners.x[corner] = place.x;
        _corners.y[corner] = place.y;
    };
    put(UpperLeft, turn({x, y}, {x + origin.x, y + origin.y}));
    put(UpperRight, turn({x + width, y}, {x + width - origin.x, y + origin.y}));
    put(LowerLeft, turn({x, y + height}, {x + origin.x, y + height - origin.y}));
    put(LowerRight, turn({x + width, y + height}, {x + width - origin.x, y + height - origin.y}));
}

RotatedRect RotatedRect::Around(Vector3 centre, Vector2 size, float rotation) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y, rotation};
}

bool RotatedRect::Intersects(const RotatedRect& other) const {
    // Upright cards mostly lie clearly over or beside each other. Only near the edges does every rounding count.
    if (_isUpright && other._isUpright) {
        float x = std::min(_min.x + _size.x, other._min.x + other._size.x) - std::max(_min.x, other._min.x);
        float y = std::min(_min.y + _size.y, other._min.y + other._size.y) - std::max(_min.y, other._min.y);
        if (float overlap = std::min(x, y); std::abs(overlap) > 1)
            return overlap > 0;
    }
    auto &mine = _corners, &others = other._corners;
    const Vector2 axes[] = {mine[UpperRight] - mine[UpperLeft], mine[UpperRight] - mine[LowerRight], others[UpperLeft] - others[LowerLeft],
                            others[UpperLeft] - others[UpperRight]};
    for (auto axis : axes) {
        auto a = Project(others.x, others.y, axis), b = Project(mine.x, mine.y, axis);
        bool touches = (b.min <= a.max && a.max <= b.max) || (a.max >= b.max && a.min <= b.max);
        if (!touches)
            return false;
    }
    return true;
}

bool RotatedRect::Contains(Vector2 point, float angle) const {
    Vector2 centre{_min.x + _size.x / 2, _min.y + _size.y / 2};
    float dx = point.x - centre.x, dy = point.y - centre.y;
    double sine = std::sin(static_cast<double>(angle)), cosine = std::cos(static_cast<double>(angle));
    float x = centre.x + static_cast<float>(cosine * dx - sine * dy);
    float y = centre.y + static_cast<float>(sine * dx + cosine * dy);
    return _min.x <= x && x <= _min.x + _size.x && _min.y <= y && y <= _min.y + _size.y;
}
