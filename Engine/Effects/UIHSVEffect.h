#pragma once

#include "Engine/Effects/ImageEffect.h"

// Changes the hue, saturation and brightness of pictures.
class UIHSVEffect : public ImageEffect {
public:
    float hueShift = 0;  // degrees
    float saturation = 1, value = 1;

    void SetHue(float h) { hueShift = h; }
    void SetSaturation(float s) { saturation = s; }
    void SetValue(float v) { value = v; }

    void Change(QuadEffect& effect) const override;
};
