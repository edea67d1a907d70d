#pragma once

#include "Engine/Layout/Padding.h"
#include "Engine/Scene/Graphic.h"

// Shows what lies below it only inside its object's rectangle. The padding takes room away, so a tweened one wipes in what
// is behind.
class RectMask : public Graphic {
public:
    Padding padding;

    RectMask() { takesTouches = false; }

    void OnDraw(DrawList& list, float alpha) override;
    void OnDrawnBelow(DrawList& list) override;
    bool CutsOff(Vector2 worldPoint) const override;

private:
    Rect Area() const;
};
