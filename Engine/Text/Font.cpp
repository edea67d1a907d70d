#include "Engine/Text/Font.h"

#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ft.h>
#include <hb.h>

#include <deque>
#include <filesystem>
#include <stdexcept>

namespace {
// Stands in for the letters that a font lacks, Japanese above all, as heavy as the font itself.
const char* StandInFor(std::string_view name) { return name.starts_with("Dosis") ? "Mplus1-ExtraBold" : "Mplus1-Bold"; }

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0)
            throw std::runtime_error("FreeType can't be started");
        return made;
    }();
    return library;
}

struct NamedFont {
    std::string name;
    Font font;
};
// Never given back: texts may be drawn until the very end.
std::deque<NamedFont>& fonts = *new std::deque<NamedFont>;
}  // namespace

Font& Font::Get(std::string_view name) {
    for (auto& known : fonts)
        if (known.name == name)
            return known.font;

    for (auto* ending : {".otf", ".ttf"}) {
        std::string path = Compose(Resources::Folder(), "/Fonts/", name, ending);
        if (!std::filesystem::exists(path))
            continue;
        Font font;
        font.Open(path.c_str());
        font.number = static_cast<int>(fonts.size());
        font._standIn = StandInFor(name);
        return fonts.emplace_back(std::string(name), font).font;
    }
    throw std::runtime_error(Compose("there is no font \"", name, "\""));
}

void Font::Open(const char* path) {
    if (FT_New_Face(Library(), path, 0, &_face) != 0)
        throw std::runtime_error(Compose("the font \"", path, "\" can't be read"));
    auto* blob = hb_blob_create_from_file(path);
    auto* face = hb_face_create(blob, 0);
    _shaper = hb_font_create(face);
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    _perUnit = 1.0f / _face->units_per_EM;
    ascent = ToSize(_face->ascender);
    descent = ToSize(-_face->descender);
    auto* measures = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(_face, FT_SFNT_OS2));
    capHeight = measures && measures->version >= 2 && measures->sCapHeight > 0 ? ToSize(measures->sCapHeight) : 0.7f;
}

Font& Font::For(uint32_t letter) {
    if (letter < 0x20 || FT_Get_Char_Index(_face, letter) != 0)
        return *this;
    for (auto* standIn : {_standIn, "DejaVuSans-Bold"})  // the last for names from all over the world
        if (auto& other = Get(standIn); FT_Get_Char_Index(other._face, letter) != 0)
            return other;
    return *this;
}
