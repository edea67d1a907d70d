#pragma once

#include <string>
#include <string_view>
#include <vector>

// The game's texts in the player's language. assets/Words has a folder for each
// language, with a JSON file for each feature that maps terms to texts.
class Words {
public:
    // Returns the text of a term, in English if the language lacks it. For an unknown term, returns the term itself and logs it once.
    static const std::string& Translate(std::string_view term);
    static bool Has(std::string_view term);

    // Accepts names such as "en" and "pt-BR", and those that devices use, such as "pt_BR" and "de-AT". Returns false and changes
    // nothing if the game doesn't have the language.
    static bool SetLanguage(std::string_view language);
    static const std::string& Language();
    static std::vector<std::string> Languages();

    // Replaces "{[level]}" by the value of the parameter "level". A placeholder without a parameter stays in the text.
    struct Parameter {
        std::string name, value;
    };
    static std::string Fill(std::string_view text, const std::vector<Parameter>& parameters);
};
