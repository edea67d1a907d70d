#pragma once

#include "Engine/Effects/ImageEffect.h"

ENUM(ColourMode, uint8_t, None, Grayscale)

// Shows pictures in shades of plum only, for things that are locked or disabled.
class ColourEffect : public ImageEffect {
public:
    ColourMode mode = ColourMode::None;

    bool IsVisible() const override { return mode != ColourMode::None && effectFactor > 0; }
    void Change(QuadEffect& effect) const override;
};
