#pragma once

#include "Engine/Images/AtlasImage.h"

// Shows what lies below it only where its sprite is. The sprite itself is not seen.
class SpriteMask : public AtlasImage {
public:
    SpriteMask() { takesTouches = false; }

    void OnDraw(DrawList& list, float alpha) override;
    void OnDrawnBelow(DrawList& list) override;
    bool CutsOff(Vector2 worldPoint) const override { return !Contains(worldPoint); }
};
