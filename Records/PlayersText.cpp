#include "Records/PlayersText.h"

#include "Utility/Json.h"

#include <algorithm>

namespace {
// One letter from the front of the text; 0 for bytes that are none, of which one is taken.
uint32_t TakeLetter(std::string_view& text) {
    auto first = static_cast<unsigned char>(text[0]);
    size_t length = first < 0x80                    ? 1
                    : first >= 0xC2 && first < 0xE0 ? 2
                    : first >= 0xE0 && first < 0xF0 ? 3
                    : first >= 0xF0 && first < 0xF5 ? 4
                                                    : 0;
    uint32_t letter = length > 1 ? first & (0xFF >> (length + 1)) : first;
    for (size_t i = 1; i < length; ++i) {
        if (i >= text.size() || (text[i] & 0xC0) != 0x80) {
            length = 0;
            break;
        }
        letter = letter << 6 | (text[i] & 0x3F);
    }
    constexpr uint32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    bool isLetter = length > 0 && letter >= Least[length] && letter <= 0x10FFFF && (letter < 0xD800 || letter > 0xDFFF);
    text.remove_prefix(isLetter ? length : 1);
    return isLetter ? letter : 0;
}

bool IsBreak(uint32_t letter) { return (letter >= '\t' && letter <= '\r') || letter == 0x85 || letter == 0x2028 || letter == 0x2029; }

bool IsControl(uint32_t letter) {
    return letter < ' ' || (letter >= 0x7F && letter < 0xA0) || letter == 0x061C || letter == 0x200E || letter == 0x200F ||
           (letter >= 0x202A && letter <= 0x202E) || (letter >= 0x2066 && letter <= 0x2069) || letter == 0xFEFF ||
           (letter >= 0xFFF9 && letter <= 0xFFFB);
}
}  // namespace

std::string CleanPlayersText(std::string_view text, int mostLetters) {
    std::string clean;
    for (int letters = 0; !text.empty() && letters < mostLetters;) {
        auto rest = text;
        auto letter = TakeLetter(rest);
        bool isBreak = IsBreak(letter);
        if (isBreak)
            clean += ' ';
        else if (!IsControl(letter))
            clean += text.substr(0, text.size() - rest.size());
        letters += isBreak || !IsControl(letter);
        text = rest;
    }
    return clean;
}

bool detail::ReadPlayersText(const Json& from, std::string& text, int mostLetters) {
    auto& written = from.AsText();
    text = CleanPlayersText(written, mostLetters);
    return text != written;
}

void detail::WritePlayersText(std::string& out, const std::string& text) { AppendJsonText(out, text); }
