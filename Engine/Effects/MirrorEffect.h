#pragma once

#include "Engine/Effects/ImageEffect.h"

class MirrorEffect : public ImageEffect {
public:
    bool horizontal = true, vertical = false;

    bool IsVisible() const override { return false; }  // it only changes the placement, so pictures can be drawn without an effect
    void Place(Placement& place, const Rect& area) const override;
};
