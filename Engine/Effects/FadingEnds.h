#pragma once

#include "Engine/Effects/CutoutEffect.h"

// A list fades towards an end behind which there is more. It lies on the ScrollRect, and its sprite is clear at top and bottom.
class FadingEnds : public CutoutEffect {
public:
    float length = 70;   // of the clear parts; the whole is stretched to fit
    float overhang = 0;  // what sticks out at the sides and is seen, too

    FadingEnds() { withChildren = true; }

    bool IsVisible() const override;

private:
    Rect Area() const override;
};
