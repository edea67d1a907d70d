#include "Utility/Text/StringUtil.h"

std::string StringUtil::RemoveNonAlphanumericCharacters(std::string_view text) {
    std::string kept;
    for (char c : text)
        if (static_cast<unsigned char>(c) >= ' ' && c != 127 && c != '<' && c != '>' && c != '[' && c != ']' && c != '{' && c != '}')
            kept += c;
    return kept;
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
