#include "Engine/Effects/ColourEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ColourEffect, ImageEffect, mode)

// Maps the brightness to shades of plum instead of grey, to match the colours of the game.
void ColourEffect::Change(QuadEffect& effect) const {
    static const Colour darkest = Colour::Of("#3A2A5C"), lightest = Colour::Of("#F0E2FA");
    effect.Desaturate(effectFactor);

    // Fits one channel between its values in the darkest and the lightest shade.
    auto limitChannel = [&](float(&row)[4], float min, float max) {
        for (auto& factor : row)
            factor *= 1 - effectFactor * (1 - max + min);
        row[3] += effectFactor * min;
    };
    limitChannel(effect.red, darkest.r, lightest.r);
    limitChannel(effect.green, darkest.g, lightest.g);
    limitChannel(effect.blue, darkest.b, lightest.b);
}
