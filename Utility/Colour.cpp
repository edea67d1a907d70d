#include "Utility/Colour.h"

#include "Utility/Json.h"
#include "Utility/Log.h"

#include <algorithm>
#include <charconv>
#include <cmath>

// Reads a colour such as #5E9E3E, or #5E9E3E80 with its alpha. Returns false if the text has another form.
bool Colour::Parse(std::string_view text, Colour& colour) {
    bool hasAlpha = text.size() == 9;  // #RRGGBBAA
    bool hasValidSize = hasAlpha || text.size() == 7;
    if (!hasValidSize || text[0] != '#')
        return false;

    uint32_t bits = 0;
    const char* end = text.data() + text.size();
    auto result = std::from_chars(text.data() + 1, end, bits, 16);
    if (result.ptr != end)
        return false;
    if (!hasAlpha)
        bits = bits << 8 | 0xFF;

    colour = {(bits >> 24) / 255.0f, (bits >> 16 & 0xFF) / 255.0f, (bits >> 8 & 0xFF) / 255.0f, (bits & 0xFF) / 255.0f};
    return true;
}

Colour Colour::Of(std::string_view text) {
    Colour colour;
    if (!Parse(text, colour))
        throw JsonError(Compose("\"", text, "\" is no colour: write #RRGGBB or #RRGGBBAA"));
    return colour;
}

std::string Colour::ToText() const {
    const char* digits = "0123456789ABCDEF";
    std::string text = "#";
    for (float part : {r, g, b, a}) {
        int byte = static_cast<int>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    if (text.ends_with("FF"))  // opaque, so leave out the alpha
        text.resize(7);
    return text;
}

Colour ColourGradient::At(float progress) const {
    return {std::lerp(start.r, end.r, progress), std::lerp(start.g, end.g, progress), std::lerp(start.b, end.b, progress),
            std::lerp(start.a, end.a, progress)};
}

const ValueType::CustomOperations ValueTypeOf<Colour>::operations = {
    [](const Json& from, void* value) { *static_cast<Colour*>(value) = Colour::Of(from.AsText()); },
    [](std::string& out, const void* value) { AppendJsonText(out, static_cast<const Colour*>(value)->ToText()); },
};
