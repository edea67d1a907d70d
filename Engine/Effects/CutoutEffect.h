#pragma once

#include "Engine/Effects/ImageEffect.h"

// Shows pictures only as far as a sprite covers this object, with soft edges. For single pieces, a jigsaw's say; large
// things and masks inside masks are for SpriteMask.
class CutoutEffect : public ImageEffect {
public:
    std::string spriteName;

    void Change(QuadEffect& effect) const override;

protected:
    virtual Rect Area() const;  // that the sprite covers
};
