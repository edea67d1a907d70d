#pragma once

#include "Engine/Graphics/DrawList.h"
#include "Engine/Layout/Align.h"

#include <string>
#include <string_view>

// How letters look. Measures without a unit are parts of the size.
struct TextStyle {
    std::string font = "Quicksand-Bold";
    float size = 40;
    Colour colour;  // for whoever names no other when drawing
    Colour backing{0, 0, 0, 0};  // the same letters behind, a little lower and wider; none without alpha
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
    float smallestSize = 0;  // a text that is too large shrinks down to this; 0: never
    bool hasMarkup = false;  // never for what other players wrote
    bool breaksWords = false;  // that are wider than the box, whatever players type; otherwise they run over

    bool operator==(const TextBox&) const = default;
};

// A text made ready to be drawn: one quad for each letter, which may be moved, bent and tinted before it is drawn.
//
// Markup: <color=#D5412F>red</color>, <size=60> or <size=80%> … </size>. All other < stand for themselves.
class TextLayout {
public:
    struct Picture {
        Vector2 corners[4];  // lower left, upper left, upper right, lower right
        Rect texels;
        TextureId texture = TextureId::None;
    };
    struct Letter {
        Picture face, backing;
        Vector2 base;  // the middle of the letter on its baseline
        Colour colour;              // a tint
        bool hasOwnColour = false;  // from the markup, which goes before the text's
        int character = 0;  // which one of the text as it is read, markup left out
        int line = 0;

        // Turns both pictures around a point and moves them.
        void Move(Vector2 by, float degrees = 0, Vector2 around = {}, float scale = 1);
    };
    struct Line {
        float baseline = 0, left = 0, right = 0;
    };

    // Does nothing when all is as it was, and says so by false.
    bool Set(std::string_view text, const TextStyle& style, const TextBox& box);
    void Draw(DrawList& list, const Placement& place, const Colour& colour, float alpha) const;

    std::vector<Letter>& Letters() { return _letters; }
    const std::vector<Letter>& Letters() const { return _letters; }
    const std::vector<Line>& Lines() const { return _lines; }
    const Rect& Bounds() const { return _bounds; }  // of the lines, in the space of the box
    float FontSize() const { return _size; }        // after shrinking

    void ForgetMoves() { _generation = 0; }  // the next Set puts all letters back

    // The size of a text that is never wrapped.
    static Vector2 Measure(std::string_view text, const TextStyle& style, bool hasMarkup = false);
    // Lines that a text takes in a box of this width before it shrinks.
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
