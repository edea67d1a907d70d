#pragma once

#include "Utility/Colour.h"

#include <string_view>
#include <vector>

// One character of a text and how the markup around it wants it.
struct StyledCharacter {
    uint32_t code;
    Colour colour;      // of the style, unless the markup says another
    float size = 1;     // in parts of the style's size

    bool IsSpace() const { return code == ' ' || code == '\t' || code == 0x3000; }
};

std::vector<StyledCharacter> ReadText(std::string_view text, bool hasMarkup, const Colour& colour, float size);

// Whether a line may end after `before`, with `after` on the next.
bool MayBreak(uint32_t before, uint32_t after);
