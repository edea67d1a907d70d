#include "Utility/Text/StringExtensions.h"

#include <cctype>
#include <charconv>
#include <cmath>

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

float MathUtil::ToRound(double value) { return static_cast<float>(std::nearbyint(value * 100)) / 100; }
float MathUtil::ToRound(float value) { return std::nearbyint(value * 100) / 100; }
