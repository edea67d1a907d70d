#include "Utility/Text/StringUtil.h"

#include <algorithm>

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
