#pragma once

#include "Utility/Record.h"

// Red, green, blue and alpha from 0 to 1. In JSON it is a string such as "#5E9E3E" or "#2B2142A8".
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Colour&) const = default;
    Colour operator*(const Colour& other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static bool Parse(std::string_view text, Colour& colour);
    static Colour Of(std::string_view text);  // throws JsonError if the text is not a colour
    std::string ToText() const;
};

template <>
struct ValueTypeOf<Colour> {
    static const ValueType::CustomOperations operations;
    static constexpr ValueType value = {.shape = ValueType::Shape::Custom, .custom = &operations};
};

// A colour that changes evenly from `start` to `end`.
struct ColourGradient {
    Colour start, end;
    RECORD(ColourGradient, start, end)

    Colour At(float progress) const;  // progress is from 0 to 1
};
