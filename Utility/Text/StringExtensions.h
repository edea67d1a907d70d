#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Compares two texts. Ignores upper and lower case for A to Z only.
bool EqualsAnyCase(std::string_view a, std::string_view b);
std::string ToLowerCase(std::string_view text);  // in all alphabets

// Cuts a text after maxBytes and appends how many bytes are missing. For messages about texts of any length, such as server answers.
std::string Excerpt(std::string_view text, size_t maxBytes);

void AppendUtf8(std::string& text, uint32_t code);
// Removes the first character of a UTF-8 text and returns its code point. If the text starts with
// invalid bytes, removes one of them and returns 0. The text must not be empty.
uint32_t PopLetter(std::string_view& text);

class StringUtil {
public:
    // Removes the characters that names may not contain: control characters, and the brackets < > [ ] { } of text markup. If the
    // result is shorter than the text, the text contained such characters.
    static std::string RemoveNonAlphanumericCharacters(std::string_view text);
    static std::string_view Trim(std::string_view text);  // removes spaces at both ends
    static int CountLetters(std::string_view text);  // counts characters, not bytes
    static std::optional<int32_t> ToInteger(std::string_view text);  // nothing if the text isn't a number or is too large
    static std::string AddUnderscoreBeforeCapitalLetters(std::string_view text);  // "MainStreet" becomes "Main_Street"
};

class StringExtensions {
public:
    // Replaces {0}, {1} and so on by the arguments. Returns the text unchanged if its placeholders don't match the arguments.
    static std::string SwapPlaceholders(std::string_view text, const std::vector<std::string>& args);
};
