#pragma once

#include "Engine/Effects/ImageEffect.h"

// A line in one colour around the shape.
class OutlineEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#FFF3DC");
    float width = 5;

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};
