#pragma once

#include "Utility/Vector.h"

// A rotation. Angles are in degrees; they are applied about z, then x, then y.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    bool operator==(const Quaternion&) const = default;
    static Quaternion Of(Vector3 degrees);
    static Quaternion About(Vector3 axis, float degrees);
    static Quaternion Interpolate(Quaternion from, Quaternion to, float fraction);  // interpolates on the shortest way; from 0 to 1

    Quaternion operator*(Quaternion other) const;
    Vector3 operator*(Vector3 point) const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Vector3 Degrees() const;  // each from 0 to below 360
};
