#include "Engine/Graphics/QuadEffect.h"

#include <cmath>
#include <numbers>

namespace {
// How much red, green and blue add to the perceived brightness.
constexpr float Brightness[3] = {0.299f, 0.587f, 0.114f};

// Combines the effect's colour matrix with another one, which changes the colours that result from the first.
void ApplyMatrix(QuadEffect& effect, const float (&matrix)[3][4]) {
    float* oldRows[] = {effect.red, effect.green, effect.blue};
    float newRows[3][4];  // there is no row for alpha, which stays the same: it would be 0, 0, 0, 1
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) {
            newRows[row][column] = column == 3 ? matrix[row][3] : 0;
            for (int i = 0; i < 3; ++i)
                newRows[row][column] += matrix[row][i] * oldRows[i][column];
        }

    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            oldRows[row][column] = newRows[row][column];
}
}  // namespace

// Some effects depend on the place in the picture, such as a shine that moves across it. For these, the shader converts the world position
// of each pixel into a position in the picture: from 0 to 1 across the area, and from 0 to 1 up. Computes the factors for this conversion.
void QuadEffect::SetArea(const Placement& place, const Rect& area) {
    Vector2 origin = place(area.min);
    Vector2 x = place.x * area.Size().x, y = place.y * area.Size().y;  // from the lower left corner to the next corners
    float determinant = x.x * y.y - x.y * y.x;
    if (std::abs(determinant) < 1e-6f)  // the area is only a line or a point
        return;

    // The inverse of the matrix with the columns x and y.
    Vector2 right{y.y / determinant, -y.x / determinant}, top{-x.y / determinant, x.x / determinant};
    across[0] = right.x;
    across[1] = right.y;
    across[2] = -(right.x * origin.x + right.y * origin.y);
    up[0] = top.x;
    up[1] = top.y;
    up[2] = -(top.x * origin.x + top.y * origin.y);
}

void QuadEffect::Desaturate(float strength) {
    float matrix[3][4] = {};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            float remainingColour = row == column ? 1 - strength : 0;
            matrix[row][column] = Brightness[column] * strength + remainingColour;
        }
    ApplyMatrix(*this, matrix);
}

void QuadEffect::AdjustHsv(float hueDegrees, float saturation, float value) {
    // Rotate the colour around the grey axis to change its hue.
    float angle = hueDegrees * std::numbers::pi_v<float> / 180;
    float cos = std::cos(angle), sin = std::sin(angle);
    float third = (1 - cos) / 3, side = sin / std::sqrt(3.0f);
    float rotation[3][4] = {{cos + third, third - side, third + side, 0},
                            {third + side, cos + third, third - side, 0},
                            {third - side, third + side, cos + third, 0}};
    ApplyMatrix(*this, rotation);

    Desaturate(1 - saturation);

    float brightness[3][4] = {{value, 0, 0, 0}, {0, value, 0, 0}, {0, 0, value, 0}};
    ApplyMatrix(*this, brightness);
}

void QuadEffect::SetSingleColour(const Colour& colour) {
    float matrix[3][4] = {{0, 0, 0, colour.r}, {0, 0, 0, colour.g}, {0, 0, 0, colour.b}};
    ApplyMatrix(*this, matrix);
}
