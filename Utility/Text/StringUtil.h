#pragma once

#include <string>
#include <string_view>

class StringUtil {
public:
    // What a name may not hold: control characters, and the brackets of text styles. A result of another length tells the
    // caller that something was taken out.
    static std::string RemoveNonAlphanumericCharacters(std::string_view text);
    static std::string_view Trim(std::string_view text);  // without spaces around it
    static int CountLetters(std::string_view text);       // of which one may take several bytes
    static std::string AddUnderscoreBeforeCapitalLetters(std::string_view text);  // "MainStreet" is "Main_Street"
};
