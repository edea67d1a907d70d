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

int warnings = 0;
}  // namespace

TEST(Words, EveryTermThatCodeAndTemplatesNameHasAText) {
    const std::regex uses(R"re((?:Translate\(|SetTerm\(|"term"\s*:\s*)"([^"{]+)"\s*[,)}\n])re");
    std::string missing;
    for (auto* folder : {"Engine", "Services", "Model", "View", "App", "GameMechanics", "assets/Resources"})
        if (fs::exists(folder))
            for (auto& entry : fs::recursive_directory_iterator(folder)) {
                auto ending = entry.path().extension();
                if (ending != ".cpp" && ending != ".h" && ending != ".json")
                    continue;
                auto text = ReadFile(entry.path());
                for (std::sregex_iterator i(text.begin(), text.end(), uses), end; i != end; ++i)
                    if (!Words::Has((*i)[1].str()))
                        missing += Compose("  ", (*i)[1].str(), " in ", entry.path().string(), "\n");
            }
    EXPECT_EQ(missing, "") << "terms without an English text";
}

TEST(Words, EveryLanguageSaysTheSame) {
    for (auto& language : Words::Languages())
        for (auto& entry : fs::directory_iterator(fs::path(Resources::Folder()) / "Words" / "en")) {
            auto own = Json::Parse(ReadFile(fs::path(Resources::Folder()) / "Words" / language / entry.path().filename()));
            auto englishFile = Json::Parse(ReadFile(entry.path()));
            for (auto& english : englishFile.Items()) {
                auto* text = own.Find(english.Name());
                ASSERT_TRUE(text) << language << " lacks " << english.Name();
                EXPECT_EQ(PlaceholdersOf(text->AsText()), PlaceholdersOf(english.AsText())) << language << " " << english.Name();
            }
        }
}

TEST(Words, LanguagesAreFoundByTheNamesThatDevicesUse) {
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

TEST(Words, ParametersFillTheirPlaces) {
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
