#pragma once

#include "Engine/Images/AtlasImage.h"

// Shows everything below its object only inside the shape of its sprite. The sprite itself is invisible.
class SpriteMask : public AtlasImage {
public:
    SpriteMask() { takesTouches = false; }

    void OnDraw(DrawList& list, float alpha) override;
    void OnSubtreeDrawn(DrawList& list) override;
    bool HidesChildrenAt(Vector2 worldPoint) const override { return !Contains(worldPoint); }
};
