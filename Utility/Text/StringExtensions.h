#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Letters A to Z count as a to z; all others must be the same.
bool EqualsAnyCase(std::string_view a, std::string_view b);
std::string ToLowerCase(std::string_view text);  // in every alphabet

// The beginning of a text that may be endless, and how much more there was.
std::string Excerpt(std::string_view text, size_t mostBytes);

void AppendUtf8(std::string& text, uint32_t code);
// One letter from the front of the text; 0 for bytes that are none, of which one is taken.
uint32_t TakeLetter(std::string_view& text);

class StringUtil {
public:
    // What a name may not hold: control characters, and the brackets of text styles. A result of another length tells the
    // caller that something was taken out.
    static std::string RemoveNonAlphanumericCharacters(std::string_view text);
    static std::string_view Trim(std::string_view text);  // without spaces around it
    static int CountLetters(std::string_view text);       // of which one may take several bytes
    static std::optional<int32_t> ToWhole(std::string_view text);  // nothing when it says anything else, or too much
    static std::string AddUnderscoreBeforeCapitalLetters(std::string_view text);  // "MainStreet" is "Main_Street"
};

class StringExtensions {
public:
    // Fills {0}, {1} and so on. A text whose braces don't fit the arguments comes back as it is.
    static std::string SwapPlaceholders(std::string_view text, const std::vector<std::string>& args);
};
