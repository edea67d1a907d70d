#pragma once

#include "Engine/Effects/ImageEffect.h"

class MirrorEffect : public ImageEffect {
public:
    bool horizontal = true, vertical = false;

    bool IsVisible() const override { return false; }  // mirroring only changes the Placement, so pictures don't need a slower shader
    void Place(Placement& place, const Rect& area) const override;
};
