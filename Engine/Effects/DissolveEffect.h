#pragma once

#include "Engine/Effects/ImageEffect.h"

// Dissolves a picture like fabric that comes apart. At effectFactor 0 the whole picture is visible, at 1 nothing.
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
