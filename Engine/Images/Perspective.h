#pragma once

#include "Engine/Images/AtlasImage.h"

// A floor seen at an angle: the sprite as tiles on a trapezoid that widens towards the bottom.
class PerspectiveFloor : public AtlasImage {
public:
    float tilingX = 4, tilingY = 4;
    float angle = 30;  // slant of the side edges, in degrees

    void OnDraw(DrawList& list, float alpha) override;
};

// A wall between four markers, covered with tiles. Without one of them there is none.
class PerspectiveWall : public Graphic {
public:
    std::string wallSprite;
    float tilingX = 4, tilingY = 4;
    Ref<SceneObject> topLeft, topRight, bottomLeft, bottomRight;

    void OnDraw(DrawList& list, float alpha) override;
};
