#include "Engine/Effects/ColourEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ColourEffect, ImageEffect, mode)

// Maps the brightness to shades of plum instead of grey, to match the colours of the game.
void ColourEffect::Change(QuadEffect& effect) const {
    static const Colour dark = Colour::Of("#3A2A5C"), light = Colour::Of("#F0E2FA");
    effect.Grey(effectFactor);
    auto dye = [&](float(&row)[4], float least, float most) {
        for (auto& share : row)
            share *= 1 - effectFactor * (1 - most + least);
        row[3] += effectFactor * least;
    };
    dye(effect.red, dark.r, light.r);
    dye(effect.green, dark.g, light.g);
    dye(effect.blue, dark.b, light.b);
}
