#pragma once

#include "Engine/Effects/ImageEffect.h"

// The same shape behind, in one colour.
class ShadowEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#2B214280");
    Vector2 effectDistance{0, -8};

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};
