#include "Engine/Graphics/QuadEffect.h"

#include <cmath>
#include <numbers>

namespace {
// How much red, green and blue add to the perceived brightness.
constexpr float Brightness[3] = {0.299f, 0.587f, 0.114f};

void Mix(QuadEffect& effect, const float (&rows)[3][4]) {
    float* old[] = {effect.red, effect.green, effect.blue};
    float mixed[3][4];
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) {
            mixed[row][column] = column == 3 ? rows[row][3] : 0;
            for (int i = 0; i < 3; ++i)
                mixed[row][column] += rows[row][i] * old[i][column];
        }
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            old[row][column] = mixed[row][column];
}
}  // namespace

void QuadEffect::SetArea(const Placement& place, const Rect& area) {
    Vector2 origin = place(area.min), x = place.x * area.Size().x, y = place.y * area.Size().y;
    float size = x.x * y.y - x.y * y.x;
    if (std::abs(size) < 1e-6f)
        return;
    Vector2 right{y.y / size, -y.x / size}, top{-x.y / size, x.x / size};
    across[0] = right.x, across[1] = right.y, across[2] = -(right.x * origin.x + right.y * origin.y);
    up[0] = top.x, up[1] = top.y, up[2] = -(top.x * origin.x + top.y * origin.y);
}

void QuadEffect::Grey(float strength) {
    float rows[3][4] = {};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            rows[row][column] = Brightness[column] * strength + (row == column ? 1 - strength : 0);
    Mix(*this, rows);
}

void QuadEffect::Shift(float hueDegrees, float saturation, float value) {
    // Rotate the colour around the grey axis to change its hue. Then change its saturation and brightness.
    float angle = hueDegrees * std::numbers::pi_v<float> / 180, cos = std::cos(angle), sin = std::sin(angle);
    float third = (1 - cos) / 3, side = sin / std::sqrt(3.0f);
    float turn[3][4] = {{cos + third, third - side, third + side, 0},
                        {third + side, cos + third, third - side, 0},
                        {third - side, third + side, cos + third, 0}};
    Mix(*this, turn);
    Grey(1 - saturation);
    float brighter[3][4] = {{value, 0, 0, 0}, {0, value, 0, 0}, {0, 0, value, 0}};
    Mix(*this, brighter);
}

void QuadEffect::Fill(const Colour& colour) {
    float rows[3][4] = {{0, 0, 0, colour.r}, {0, 0, 0, colour.g}, {0, 0, 0, colour.b}};
    Mix(*this, rows);
}
