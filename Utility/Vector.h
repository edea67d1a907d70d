#pragma once

#include "Utility/Record.h"

#include <cmath>

struct Vector2 {
    float x = 0, y = 0;
    RECORD(Vector2, x, y)

    bool operator==(const Vector2&) const = default;
    Vector2 operator+(Vector2 other) const { return {x + other.x, y + other.y}; }
    Vector2 operator-(Vector2 other) const { return {x - other.x, y - other.y}; }
    Vector2 operator*(Vector2 other) const { return {x * other.x, y * other.y}; }
    Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
    Vector2 operator/(float factor) const { return {x / factor, y / factor}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2& operator+=(Vector2 other) { return *this = *this + other; }
    float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;
    RECORD(Vector3, x, y, z)

    Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 flat, float z = 0) : x(flat.x), y(flat.y), z(z) {}
    static Vector3 All(float value) { return {value, value, value}; }

    bool operator==(const Vector3&) const = default;
    Vector3 operator+(Vector3 other) const { return {x + other.x, y + other.y, z + other.z}; }
    Vector3 operator-(Vector3 other) const { return {x - other.x, y - other.y, z - other.z}; }
    Vector3 operator*(Vector3 other) const { return {x * other.x, y * other.y, z * other.z}; }
    Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3& operator+=(Vector3 other) { return *this = *this + other; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vector2 Flat() const { return {x, y}; }
};

struct Rect {
    Vector2 min, max;

    Vector2 Size() const { return max - min; }
    Vector2 Centre() const { return (min + max) * 0.5f; }
    bool Contains(Vector2 point) const { return point.x >= min.x && point.x < max.x && point.y >= min.y && point.y < max.y; }
    bool operator==(const Rect&) const = default;
};
