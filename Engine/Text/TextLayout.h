#pragma once

#include "Engine/Graphics/DrawList.h"
#include "Engine/Layout/Align.h"

#include <string>
#include <string_view>

// How letters look. All measures except `size` are relative to the size.
struct TextStyle {
    std::string font = "Quicksand-Bold";
    float size = 40;
    Colour colour;  // the default colour of labels with this style
    Colour backing{0, 0, 0, 0};  // colour of a copy behind the letters, a little lower and wider; alpha 0: no copy
    float backingDrop = 0.07f;
    float backingOutline = 0.09f;
    float lineSpacing = 1;
    float letterSpacing = 0;
    RECORD(TextStyle, font, size, colour, backing, backingDrop, backingOutline, lineSpacing, letterSpacing)

    bool operator==(const TextStyle&) const = default;
};

struct TextBox {
    Rect area;
    Align align = Align::MiddleCenter;
    bool wraps = true;
    float smallestSize = 0;  // a text that is too large shrinks, but not below this size; 0: it never shrinks
    bool hasMarkup = false;  // reads markup in the text; never set it for texts from other players
    bool breaksWords = false;  // breaks words that are wider than the box; otherwise they extend beyond it

    bool operator==(const TextBox&) const = default;
};

// Divides a text into lines and creates a quad for each letter. The letters
// can then be moved, rotated and coloured before they are drawn.
//
// Markup: <color=#D5412F>red</color>, <size=60> or <size=80%> … </size>. Every other < is shown as it is.
class TextLayout {
public:
    struct Picture {
        Vector2 corners[4];  // lower left, upper left, upper right, lower right
        Rect texels;
        TextureId texture = TextureId::None;
    };
    struct Letter {
        Picture face, backing;
        Vector2 base;               // the middle of the letter, on the baseline
        float width = 0;            // with the space around it
        Colour colour;              // multiplied by the colour of the text
        bool hasOwnColour = false;  // from the markup; replaces the colour of the text
        int character = 0;          // its index in the text without markup
        int line = 0;
        bool isRightToLeft = false;

        // Rotates and scales both pictures around a point, and moves them.
        void Move(Vector2 by, float degrees = 0, Vector2 around = {}, float scale = 1);
    };
    struct Line {
        float baseline = 0, left = 0, right = 0;
    };

    // Updates the layout. Returns false if nothing has changed.
    bool Set(std::string_view text, const TextStyle& style, const TextBox& box);
    void Draw(DrawList& list, const Placement& place, const Colour& colour, float alpha) const;

    std::vector<Letter>& Letters() { return _letters; }
    const std::vector<Letter>& Letters() const { return _letters; }
    const std::vector<Line>& Lines() const { return _lines; }
    const Rect& Bounds() const { return _bounds; }  // of all lines, in the coordinates of the box
    float FontSize() const { return _size; }        // after shrinking

    void ResetLetterPositions() { _generation = 0; }  // the next Set() puts all letters back to their places

    // Returns the size of a text without line wrapping.
    static Vector2 Measure(std::string_view text, const TextStyle& style, bool hasMarkup = false);
    // Returns how many lines a text needs in this box in its full size.
    static int CountLines(std::string_view text, const TextStyle& style, const TextBox& box);

private:
    std::string _text;
    TextStyle _style;
    TextBox _box;
    uint32_t _generation = 0;

    std::vector<Letter> _letters;
    std::vector<Line> _lines;
    Rect _bounds;
    float _size = 0;
};
