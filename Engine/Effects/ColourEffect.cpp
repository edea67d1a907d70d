#include "Engine/Effects/ColourEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ColourEffect, ImageEffect, mode)

// Makes a colour channel range from min to max, and no longer from 0 to 1. With a lower strength than 1, only changes it in part. The row
// has the factors of red, green, blue and alpha from which the channel is computed.
static void LimitChannel(float (&row)[4], float min, float max, float strength) {
    float scale = 1 - strength * (1 - max + min);  // max - min at full strength
    for (auto& factor : row)
        factor *= scale;
    row[3] += strength * min;
}

// Shows a picture in shades of plum instead of its own colours: black becomes the darkest shade, white the lightest one.
void ColourEffect::Change(QuadEffect& effect) const {
    static const Colour darkest = Colour::Of("#3A2A5C"), lightest = Colour::Of("#F0E2FA");
    effect.Desaturate(effectFactor);
    LimitChannel(effect.red, darkest.r, lightest.r, effectFactor);
    LimitChannel(effect.green, darkest.g, lightest.g, effectFactor);
    LimitChannel(effect.blue, darkest.b, lightest.b, effectFactor);
}
