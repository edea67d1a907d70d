#include "Records/PlayersText.h"

#include "Utility/Json.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>

namespace {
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
