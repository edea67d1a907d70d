#pragma once

#include <cstdint>
#include <string_view>

struct FT_FaceRec_;
struct hb_font_t;

// A font file of the game, opened for text layout and drawing. All measures are relative to the font size.
class Font {
public:
    // Returns the font in assets/Fonts with this name, such as "Dosis-ExtraBold". Opens each file only once. Throws if there is none.
    static Font& Get(std::string_view name) { return Get(name, 0); }
    bool Has(uint32_t letter) const;
    // Returns this font if it has the letter, otherwise a fallback font, which is opened when it is first needed. Also returns this
    // font if no font has the letter.
    Font& FindFontFor(uint32_t letter);

    float ascent = 0, descent = 0;  // above and below the baseline
    float capHeight = 0;
    float boldness = 0;  // how much wider all strokes are drawn than in the file
    int number = 0;

    FT_FaceRec_* Face() const { return _face; }
    hb_font_t* Shaper() const { return _shaper; }
    float ToSize(int32_t units) const { return units * _perUnit; }

private:
    static Font& Get(std::string_view name, float boldness);
    void Open(const char* path);

    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    float _perUnit = 0;
    const char* _fallbackFont = nullptr;
};
