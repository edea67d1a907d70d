#pragma once

#include "Engine/Effects/ImageEffect.h"

// Turns the colours round the colour circle, makes them stronger or weaker, brighter or darker.
class UIHSVEffect : public ImageEffect {
public:
    float hueShift = 0;  // degrees
    float saturation = 1, value = 1;

    void SetHue(float h) { hueShift = h; }
    void SetSaturation(float s) { saturation = s; }
    void SetValue(float v) { value = v; }

    void Change(QuadEffect& effect) const override;
};
