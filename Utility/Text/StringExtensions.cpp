#include "Utility/Text/StringExtensions.h"

#include "Utility/Log.h"

#include <algorithm>
#include <charconv>
#include <clocale>
#include <cwctype>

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
    static const locale_t alphabets = [] {
        auto* all = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return all ? all : newlocale(LC_CTYPE_MASK, "C", nullptr);  // the locale "C" only converts A to Z
    }();
    std::string lower;
    while (!text.empty())
        if (auto letter = TakeLetter(text))
            AppendUtf8(lower, static_cast<uint32_t>(towlower_l(static_cast<wint_t>(letter), alphabets)));
    return lower;
}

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
        --mostBytes;  // don't cut a UTF-8 character in two
    return Compose(text.substr(0, mostBytes), "... (", text.size() - mostBytes, " bytes more)");
}

std::string StringUtil::RemoveNonAlphanumericCharacters(std::string_view text) {
    std::string kept;
    for (char c : text)
        if (static_cast<unsigned char>(c) >= ' ' && c != 127 && c != '<' && c != '>' && c != '[' && c != ']' && c != '{' && c != '}')
            kept += c;
    return kept;
}

std::string_view StringUtil::Trim(std::string_view text) {
    constexpr std::string_view Spaces = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(Spaces), text.size()));
    return text.substr(0, text.find_last_not_of(Spaces) + 1);
}

std::optional<int32_t> StringUtil::ToInteger(std::string_view text) {
    int32_t number = 0;
    auto end = text.data() + text.size();
    auto read = std::from_chars(text.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}

int StringUtil::CountLetters(std::string_view text) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string StringUtil::AddUnderscoreBeforeCapitalLetters(std::string_view text) {
    std::string result;
    for (char c : text) {
        if (c >= 'A' && c <= 'Z' && !result.empty() && result.back() >= 'a' && result.back() <= 'z')
            result += '_';
        result += c;
    }
    return result;
}

std::string StringExtensions::SwapPlaceholders(std::string_view text, const std::vector<std::string>& args) {
    std::string filled;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        bool isDoubled = i + 1 < text.size() && text[i + 1] == c;
        if (c == '{' && !isDoubled) {
            size_t index = 0;
            auto end = std::from_chars(text.data() + i + 1, text.data() + text.size(), index);
            if (end.ec != std::errc() || end.ptr == text.data() + text.size() || *end.ptr != '}' || index >= args.size())
                return std::string(text);
            filled += args[index];
            i = static_cast<size_t>(end.ptr - text.data());
        } else if (c == '}' && !isDoubled) {
            return std::string(text);
        } else {
            filled += c;
            i += (c == '{' || c == '}');
        }
    }
    return filled;
}
