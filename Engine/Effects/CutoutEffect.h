#pragma once

#include "Engine/Effects/ImageEffect.h"

// Cuts pictures to the shape of a sprite, with soft edges. Meant for small pictures, such as the pieces of a jigsaw puzzle. Use SpriteMask
// for large areas and for masks inside masks.
class CutoutEffect : public ImageEffect {
public:
    std::string spriteName;

    void Change(QuadEffect& effect) const override;

protected:
    virtual Rect Area() const;  // the rectangle that the sprite covers
};
