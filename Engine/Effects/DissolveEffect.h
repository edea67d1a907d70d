#pragma once

#include "Engine/Effects/ImageEffect.h"

// The picture comes apart along its threads: 0 whole, 1 gone.
class DissolveEffect : public ImageEffect {
public:
    Colour edgeColour = Colour::Of("#FFE9A8");
    float edgeWidth = 0.12f;
    float grainSize = 1;  // above 1: larger pieces

    DissolveEffect() { effectFactor = 0; }
    void SetInitialValues() { effectFactor = 0; }
    class Tween AnimateDissolve(float duration);

    void Change(QuadEffect& effect) const override;
};
