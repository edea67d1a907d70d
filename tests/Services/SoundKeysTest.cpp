#include "Engine/Sound/Sound.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <sstream>

// Searches every line of code and templates that mentions a sound for keys. A key that ends with "_" is the first part of several keys with
// a number.
TEST(Sounds, EveryKeyInCodeAndTemplatesHasFile) {
    namespace fs = std::filesystem;
    auto assets = fs::path(Resources::Folder());
    std::regex speaksOfSound(R"(.*([sS]fx|[^_][sS]ound|audioClip).*)"), key(R"re("((?:[A-Z][A-Za-z]*/)*[a-z][a-z0-9]*_[a-z0-9_]*)")re");
    int found = 0;
    for (auto folder : {assets / "Resources", assets / "../View", assets / "../Services", assets / "../GameMechanics", assets / "../Model"})
        for (auto& entry : fs::recursive_directory_iterator(folder)) {
            auto kind = entry.path().extension();
            if (kind != ".cpp" && kind != ".h" && kind != ".json")
                continue;
            std::istringstream text(*FileUtils::ReadFromFile(entry.path().parent_path().string(), entry.path().filename().string()));
            for (std::string line; std::getline(text, line);) {
                if (line.size() > 1000 || !std::regex_match(line, speaksOfSound))
                    continue;
                for (std::sregex_iterator at(line.begin(), line.end(), key), end; at != end; ++at, ++found) {
                    auto name = (*at)[1].str();
                    EXPECT_TRUE(Sound::Exists(name.back() == '_' ? name + "1" : name)) << name << " in " << entry.path();
                }
            }
        }
    EXPECT_GT(found, 10);
}
