#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Vector.h"

class Font;

// Draws each letter once for every size in which it is shown, and stores it on a texture that many letters share.
class GlyphAtlas {
public:
    struct Glyph {
        TextureId texture = TextureId::None;  // None: invisible, like a space
        Rect texels;
        Rect area;  // relative to the letter's origin on the baseline; 1 is the font size
    };
    // `size` is in world units. `outline` is the width of a line around the letter, relative to the size. Half of this line is outside
    // the letter.
    static const Glyph& Find(const Font& font, uint32_t glyph, float size, float outline = 0);

    static void SetPixelsPerUnit(float pixels);
    // Changes when all glyphs that were found before have become invalid.
    static uint32_t Generation();
};
