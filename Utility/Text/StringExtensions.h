#pragma once

#include <string>
#include <string_view>
#include <vector>

class StringExtensions {
public:
    // Fills {0}, {1} and so on. A text whose braces don't fit the arguments comes back as it is.
    static std::string SwapPlaceholders(std::string_view text, const std::vector<std::string>& args);
};

class StringUtil {
public:
    // What a name may not hold: control characters, and the brackets of text styles. A result of another length tells the
    // caller that something was taken out.
    static std::string RemoveNonAlphanumericCharacters(std::string_view text);
    static std::string AddUnderscoreBeforeCapitalLetters(std::string_view text);  // "MainStreet" is "Main_Street"
};

class MathUtil {
public:
    // To two decimals, halves to the even one.
    static float ToRound(double value);
    static float ToRound(float value);
};
