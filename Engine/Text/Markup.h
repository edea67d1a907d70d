#pragma once

#include "Utility/Colour.h"
#include "Utility/List.h"

#include <string>
#include <string_view>

// One character of a text and how the markup around it wants it.
struct StyledCharacter {
    uint32_t code;
    Colour colour;
    bool hasOwnColour = false;  // the markup's, not the text's
    float size = 1;             // in parts of the text's size

    bool IsSpace() const { return code == ' ' || code == '\t' || code == 0x3000; }
};

// Most texts are short: laying them out allocates nothing.
constexpr size_t ShortText = 64;
using StyledText = List<StyledCharacter, ShortText>;

// `size` is that of the text around, for markup that names a size.
StyledText ReadText(std::string_view text, bool hasMarkup, float size);

// A text from elsewhere, to be put into one with markup: every < in it stands for itself.
std::string WithoutMarkup(std::string_view text);

// Returns true for accents, vowel signs and joiners. They belong to the letter before them and may change its shape.
bool IsMark(uint32_t code);

// Whether a line may end after `before`, with `after` on the next.
bool MayBreak(uint32_t before, uint32_t after);
bool BreaksWell(uint32_t before, uint32_t after);  // between Japanese phrases
bool IsKana(uint32_t code);                        // letters that only Japanese uses
