#pragma once

#include <string>
#include <string_view>
#include <vector>

// What the game says, in the player's language: assets/Words has a folder a language and a file a feature, term to text.
class Words {
public:
    // The text of a term. One that the language lacks comes in English; one that nobody knows shows itself and is logged
    // once.
    static const std::string& Translate(std::string_view term);
    static bool Has(std::string_view term);

    // "en", "pt-BR"; also from a device's own name for it, as "pt_BR" or "de-AT". False and no change for one we don't speak.
    static bool SetLanguage(std::string_view language);
    static const std::string& Language();
    static std::vector<std::string> Languages();

    // Fills "{[level]}" with the value of the parameter "level". What has no value stays as it is.
    struct Parameter {
        std::string name, value;
    };
    static std::string Fill(std::string_view text, const std::vector<Parameter>& parameters);
};
