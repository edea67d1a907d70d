#pragma once

#include "Engine/Effects/ImageEffect.h"

// Draws the shape of pictures and texts behind them in one colour, as a shadow.
class ShadowEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#2B214280");
    Vector2 effectDistance{0, -8};

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};
