#pragma once

#include "Engine/Effects/CutoutEffect.h"

// Fades out the top and bottom of a list if it can be scrolled further there. Belongs on the
// object with the ScrollRect. Its sprite must be transparent at the top and bottom.
class FadingEnds : public CutoutEffect {
public:
    float length = 70;   // height of the transparent parts; the sprite is stretched to fit the list
    float overhang = 0;  // how far the visible area extends beyond the left and right edges of the list

    FadingEnds() { withChildren = true; }

    bool IsVisible() const override;

private:
    Rect Area() const override;
};
