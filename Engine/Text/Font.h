#pragma once

#include <cstdint>
#include <string_view>

struct FT_FaceRec_;
struct hb_font_t;

// A font file of the game, ready for shaping and drawing. All measures are parts of the font's size.
class Font {
public:
    // "Dosis-ExtraBold" is a file below assets/Fonts. Opened once; throws when there is none.
    static Font& Get(std::string_view name);
    // The font that has this letter: this one, or the one that stands in for what it lacks.
    Font& For(uint32_t letter);

    float ascent = 0, descent = 0;  // above and below the baseline
    float capHeight = 0;
    int number = 0;

    FT_FaceRec_* Face() const { return _face; }
    hb_font_t* Shaper() const { return _shaper; }
    float ToSize(int32_t units) const { return units * _perUnit; }

private:
    void Open(const char* path);

    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    float _perUnit = 0;
    const char* _standIn = nullptr;
};
