#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Vector.h"

class Font;

// Letters drawn once for each size they are shown at, side by side on a texture.
class GlyphAtlas {
public:
    struct Glyph {
        TextureId texture = TextureId::None;  // None: nothing to see, like a space
        Rect texels;
        Rect area;  // around the letter's place on the baseline, in parts of the font's size
    };
    // `size` in the world's units; `outline` is the width of a line drawn around the letter, half of it
    // outside, as a part of the size.
    static const Glyph& Find(const Font& font, uint32_t glyph, float size, float outline = 0);

    static void SetPixelsPerUnit(float pixels);
    // Another number when glyphs found before are no longer valid.
    static uint32_t Generation();
};
