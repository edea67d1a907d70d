#include "Utility/Words.h"

#include "Utility/Guard.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <unordered_map>

namespace fs = std::filesystem;

namespace {
struct TermHash {
    using is_transparent = void;
    size_t operator()(std::string_view term) const { return std::hash<std::string_view>()(term); }
};
using Terms = std::unordered_map<std::string, std::string, TermHash, std::equal_to<>>;

constexpr const char* English = "en";

// Reads all files with the texts of a language.
Terms ReadLanguage(const std::string& language) {
    Terms terms;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(fs::path(Resources::Folder()) / "Words" / language, error)) {
        if (entry.path().extension() != ".json")
            continue;
        Guard(Compose("reading the words in ", entry.path().string()), [&] {
            std::ostringstream text;
            text << std::ifstream(entry.path(), std::ios::binary).rdbuf();
            Json file = Json::Parse(text.view());
            for (auto& term : file.Items())
                terms[term.Name()] = term.AsText();
        });
    }
    return terms;
}

// The texts of the current language (`own`), and the English texts for terms that the language lacks.
struct LanguageTexts {
    std::string language = English;
    Terms english = ReadLanguage(English);
    Terms own;
    Terms missing;  // terms without a text, each mapped to itself

    const std::string* Find(std::string_view term) const {
        for (auto* terms : {&own, &english}) {
            auto found = terms->find(term);
            if (found != terms->end())
                return &found->second;
        }
        return nullptr;
    }
};

LanguageTexts& CurrentTexts() {
    static LanguageTexts& book = *new LanguageTexts;
    return book;
}
}  // namespace

// Returns the text for a term in the player's language, otherwise in English. If there is none, returns the term itself and logs this once.
const std::string& Words::Translate(std::string_view term) {
    auto& book = CurrentTexts();
    if (auto* text = book.Find(term))  // also looks into the English texts
        return *text;

    auto missing = book.missing.find(term);
    if (missing == book.missing.end()) {
        LogWarning(Compose("there is no text for \"", term, "\""));
        missing = book.missing.emplace(term, term).first;
    }
    return missing->second;
}

bool Words::Has(std::string_view term) { return CurrentTexts().Find(term); }

// Returns the language with this name. If there is none, returns one that only differs in its country, such as "pt-BR" for "pt_PT".
static std::optional<std::string> FindLanguage(std::string_view name) {
    std::string nameWithHyphen(name);
    std::replace(nameWithHyphen.begin(), nameWithHyphen.end(), '_', '-');
    auto languages = Words::Languages();
    for (auto& language : languages)
        if (EqualsAnyCase(language, nameWithHyphen))
            return language;

    auto withoutCountry = [](std::string_view language) { return language.substr(0, language.find_first_of("-_")); };
    for (auto& language : languages)
        if (EqualsAnyCase(withoutCountry(language), withoutCountry(nameWithHyphen)))
            return language;
    return std::nullopt;
}

// Loads the texts of a language. Returns false if the game doesn't have this language.
bool Words::SetLanguage(std::string_view name) {
    auto language = FindLanguage(name);
    if (!language)
        return false;

    auto& book = CurrentTexts();
    if (book.language == *language)
        return true;
    book.language = *language;
    bool isEnglish = book.language == English;  // these texts are always loaded, for terms that another language lacks
    book.own = isEnglish ? Terms() : ReadLanguage(book.language);
    return true;
}

const std::string& Words::Language() { return CurrentTexts().language; }

std::vector<std::string> Words::Languages() {
    std::vector<std::string> languages;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(fs::path(Resources::Folder()) / "Words", error))
        if (entry.is_directory(error))
            languages.push_back(entry.path().filename().string());
    std::sort(languages.begin(), languages.end());
    return languages;
}

// Replaces placeholders such as {[name]} by the parameters with these names. Leaves unknown placeholders as they are.
std::string Words::Fill(std::string_view text, const std::vector<Parameter>& parameters) {
    std::string filled;
    while (!text.empty()) {
        size_t start = std::min(text.find("{["), text.size());
        filled += text.substr(0, start);
        text.remove_prefix(start);
        size_t end = text.find("]}");
        if (end == std::string_view::npos)
            break;

        auto placeholder = text.substr(0, end + 2);  // with its brackets, as in {[name]}
        auto name = text.substr(2, end - 2);
        auto parameter = std::find_if(parameters.begin(), parameters.end(), [&](auto& candidate) { return candidate.name == name; });
        filled += parameter == parameters.end() ? placeholder : std::string_view(parameter->value);
        text.remove_prefix(placeholder.size());
    }
    return filled += text;
}
