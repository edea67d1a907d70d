#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Words.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace {
std::string ReadFile(const fs::path& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return std::move(text).str();
}

std::multiset<std::string> PlaceholdersOf(const std::string& text) {
    static const std::regex placeholder(R"(\{[^}]*\})");
    std::multiset<std::string> all;
    for (std::sregex_iterator i(text.begin(), text.end(), placeholder), end; i != end; ++i)
        all.insert(i->str());
    return all;
}

// Calls visit for each text in quotes, with the text before it and the next character after it that isn't a space.
template <class Visit>
void ForEachQuote(std::string_view text, Visit visit) {
    size_t end = 0;  // of the previous quote
    while (true) {
        size_t start = text.find('"', end);
        if (start == text.npos)
            return;
        bool isSingleCharacter = start > 0 && text[start - 1] == '\'';  // a quotation mark between apostrophes
        if (isSingleCharacter) {
            end = start + 1;
            continue;
        }

        end = start + 1;
        while (end < text.size() && text[end] != '"' && text[end] != '\n')
            end += text[end] == '\\' ? 2 : 1;
        if (end >= text.size())
            return;
        bool isClosed = text[end] == '"';
        if (isClosed) {
            auto before = text.substr(0, start), behind = text.substr(end + 1);
            before = before.substr(0, before.find_last_not_of(' ') + 1);
            behind = behind.substr(std::min(behind.find_first_not_of(' '), behind.size()));
            visit(before, std::string(text.substr(start + 1, end - start - 1)), behind.empty() ? '\n' : behind.front());
        }
        ++end;
    }
}

int warnings = 0;
}  // namespace

// Finds the terms that the code and the templates use. A text like "Shop/buy_title" counts as one if there are terms that begin with
// "Shop/" and no sound has this name. If it ends in _ or /, the code adds the rest.
TEST(Words, EveryTermInCodeAndTemplatesHasText) {
    std::set<std::string> terms, subjects;
    for (auto& entry : fs::directory_iterator(fs::path(Resources::Folder()) / "Words" / "en"))
        if (entry.path().extension() == ".json") {
            auto file = Json::Parse(ReadFile(entry.path()));
            for (auto& term : file.Items()) {
                terms.insert(term.Name());
                if (size_t end = term.Name().find('/'); end != std::string::npos)
                    subjects.insert(term.Name().substr(0, end + 1));
            }
        }
    auto isKnown = [&](const std::string& term) {
        auto first = terms.lower_bound(term);
        bool isBeginning = term.ends_with('_') || term.ends_with('/');
        return first != terms.end() && (isBeginning ? first->starts_with(term) : *first == term);
    };
    auto isSound = [](const std::string& key) { return fs::exists(fs::path(Resources::Folder()) / "Audio/Sfx" / (key + ".ogg")); };

    std::string missing;
    for (auto* folder : {"Engine", "Services", "Settings", "Model", "Features", "View", "App", "assets/Resources"}) {
        ASSERT_TRUE(fs::exists(folder)) << folder;
        for (auto& entry : fs::recursive_directory_iterator(folder)) {
            auto ending = entry.path().extension();
            bool isCode = ending == ".cpp" || ending == ".h";
            if (!isCode && ending != ".json")
                continue;
            std::set<std::string> used;
            ForEachQuote(ReadFile(entry.path()), [&](std::string_view before, const std::string& quote, char next) {
                bool isTerm = before.ends_with("Translate(") || before.ends_with("SetTerm(") || before.ends_with("\"term\":");
                bool isWhole = next == ',' || next == ')' || next == '}' || next == '\n';
                auto subject = quote.substr(0, quote.find('/') + 1);
                if (quote.find('{') == std::string::npos &&
                    ((isTerm && isWhole) || (isCode && subjects.contains(subject) && !isSound(quote))))
                    used.insert(quote);
            });
            for (auto& term : used)
                if (!isKnown(term))
                    missing += Compose("  ", term, " in ", entry.path().string(), "\n");
        }
    }
    EXPECT_EQ(missing, "") << "terms without an English text";
}

TEST(Words, EveryLanguageHasSameTermsAndPlaceholders) {
    auto words = fs::path(Resources::Folder()) / "Words";
    std::string faults;
    for (auto& language : Words::Languages())
        for (auto& entry : fs::directory_iterator(words / "en")) {
            auto path = words / language / entry.path().filename();
            auto own = fs::exists(path) ? Json::Parse(ReadFile(path)) : Json::Object();
            auto englishFile = Json::Parse(ReadFile(entry.path()));
            for (auto& english : englishFile.Items()) {
                auto* text = own.Find(english.Name());
                if (!text)
                    faults += Compose("  ", path.string(), " lacks ", english.Name(), "\n");
                else if (PlaceholdersOf(text->AsText()) != PlaceholdersOf(english.AsText()))
                    faults += Compose("  ", path.string(), " has other placeholders in ", english.Name(), "\n");
            }
        }
    EXPECT_EQ(faults, "");
}

TEST(Words, FindsLanguageForDeviceLocale) {
    struct Case {
        const char* asked;
        const char* language;
    };
    for (auto [asked, language] : {Case{"pt_BR", "pt-BR"}, {"pt", "pt-BR"}, {"de-AT", "de"}, {"JA", "ja"}, {"en_US", "en"}}) {
        EXPECT_TRUE(Words::SetLanguage(asked)) << asked;
        EXPECT_EQ(Words::Language(), language);
    }
    EXPECT_FALSE(Words::SetLanguage("tlh"));
    EXPECT_FALSE(Words::SetLanguage(""));
}

TEST(Words, AnUnknownTermShowsItselfAndIsLoggedOnce) {
    warnings = 0;
    SetLogListener([](LogLevel, std::string_view) { ++warnings; });
    EXPECT_EQ(Words::Translate("no_such_term"), "no_such_term");
    EXPECT_EQ(Words::Translate("no_such_term"), "no_such_term");
    SetLogListener(nullptr);
    EXPECT_EQ(warnings, 1);
}

TEST(Words, FillReplacesKnownPlaceholders) {
    struct Case {
        const char* text;
        const char* filled;
    };
    for (auto [text, filled] : {Case{"Level {[level]}", "Level 7"},
                                {"{[level]} {[level]}", "7 7"},
                                {"{[other]} {[level]}", "{[other]} 7"},
                                {"{[level", "{[level"},
                                {"", ""}})
        EXPECT_EQ(Words::Fill(text, {{"level", "7"}}), filled);
}
