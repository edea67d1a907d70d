#pragma once

#include "Engine/Images/AtlasImage.h"

// A floor in perspective: tiles of its sprite on a trapezoid that is wider at the bottom.
class PerspectiveFloor : public AtlasImage {
public:
    float tilingX = 4, tilingY = 4;
    float angle = 30;  // slant of the side edges, in degrees

    void OnDraw(DrawList& list, float alpha) override;
};

// A wall in perspective, covered with tiles. Four objects mark its corners. Draws nothing if one of them is missing.
class PerspectiveWall : public Graphic {
public:
    std::string wallSprite;
    float tilingX = 4, tilingY = 4;
    Ref<SceneObject> topLeft, topRight, bottomLeft, bottomRight;

    void OnDraw(DrawList& list, float alpha) override;
};
