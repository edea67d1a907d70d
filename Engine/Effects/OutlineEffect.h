#pragma once

#include "Engine/Effects/ImageEffect.h"

// Draws an outline in one colour around pictures and texts.
class OutlineEffect : public ImageEffect {
public:
    Colour effectColour = Colour::Of("#FFF3DC");
    float width = 5;

    void DrawBehind(DrawList& list, Graphic& graphic, float alpha) const override;
};
