#include "Engine/Scene/Quaternion.h"

#include <algorithm>
#include <numbers>

namespace {
constexpr float ToRadians = std::numbers::pi_v<float> / 180;

// Returns the angle in degrees, from 0 to below 360.
float Turned(float radians) {
    float degrees = std::fmod(radians / ToRadians, 360.0f);
    if (degrees < 0)
        degrees += 360;
    return degrees >= 360 ? 0 : degrees;
}
}  // namespace

Quaternion Quaternion::About(Vector3 axis, float degrees) {
    float half = degrees * ToRadians / 2;
    float sine = std::sin(half);
    return {axis.x * sine, axis.y * sine, axis.z * sine, std::cos(half)};
}

Quaternion Quaternion::Of(Vector3 degrees) {
    if (degrees.x == 0 && degrees.y == 0)
        return About({0, 0, 1}, degrees.z);
    return About({0, 1, 0}, degrees.y) * About({1, 0, 0}, degrees.x) * About({0, 0, 1}, degrees.z);
}

Quaternion Quaternion::operator*(Quaternion o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z, w * o.z + z * o.w + x * o.y - y * o.x,
            w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(Vector3 p) const {
    Vector3 t{2 * (y * p.z - z * p.y), 2 * (z * p.x - x * p.z), 2 * (x * p.y - y * p.x)};
    return {p.x + w * t.x + y * t.z - z * t.y, p.y + w * t.y + z * t.x - x * t.z, p.z + w * t.z + x * t.y - y * t.x};
}

// Returns a rotation between two others. It turns evenly from one to the other while `fraction` goes from 0 to 1.
Quaternion Quaternion::Interpolate(Quaternion from, Quaternion to, float fraction) {
    float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    if (cosine < 0) {  // take the shorter way: the negative quaternion is the same rotation
        to = {-to.x, -to.y, -to.z, -to.w};
        cosine = -cosine;
    }

    float fromWeight = 1 - fraction;
    float toWeight = fraction;
    if (cosine < 0.9995f) {  // if both are nearly equal, the sine of the angle is too small to divide by it
        float angle = std::acos(cosine);
        fromWeight = std::sin(fromWeight * angle) / std::sin(angle);
        toWeight = std::sin(toWeight * angle) / std::sin(angle);
    }

    Quaternion mixed{from.x * fromWeight + to.x * toWeight, from.y * fromWeight + to.y * toWeight, from.z * fromWeight + to.z * toWeight,
                     from.w * fromWeight + to.w * toWeight};
    float length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    return {mixed.x / length, mixed.y / length, mixed.z / length, mixed.w / length};
}

Vector3 Quaternion::Degrees() const {
    float sine = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    // The turn about x is ±90°, so turns about y and z have the same effect (gimbal lock). Return the whole turn as y.
    if (std::abs(sine) > 0.99999f)
        return {Turned(std::asin(sine)), Turned(2 * std::atan2(y, w)), 0};
    return {Turned(std::asin(sine)), Turned(std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y))),
            Turned(std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z)))};
}
