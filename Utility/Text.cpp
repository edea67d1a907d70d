#include "Utility/Text.h"

#include "Utility/Log.h"

namespace {
char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }
}  // namespace

bool EqualsAnyCase(std::string_view a, std::string_view b) {
    if (a.size() != b.size())
        return false;
    for (size_t i = 0; i < a.size(); ++i)
        if (ToLower(a[i]) != ToLower(b[i]))
            return false;
    return true;
}

std::string ToLowerCase(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        letter = ToLower(letter);
    return lower;
}

void AppendUtf8(std::string& text, uint32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
    } else if (code < 0x800) {
        text += static_cast<char>(0xC0 | code >> 6);
        text += static_cast<char>(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
        text += static_cast<char>(0xE0 | code >> 12);
        text += static_cast<char>(0x80 | (code >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (code & 0x3F));
    } else {
        text += static_cast<char>(0xF0 | code >> 18);
        text += static_cast<char>(0x80 | (code >> 12 & 0x3F));
        text += static_cast<char>(0x80 | (code >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (code & 0x3F));
    }
}

std::string Excerpt(std::string_view text, size_t mostBytes) {
    if (text.size() <= mostBytes)
        return std::string(text);
    while (mostBytes > 0 && (text[mostBytes] & 0xC0) == 0x80)
        --mostBytes;  // no half letters
    return Compose(text.substr(0, mostBytes), "... (", text.size() - mostBytes, " bytes more)");
}
