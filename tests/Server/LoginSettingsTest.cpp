#include "Server/Messages/Users.h"
#include "TempFolder.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

// Otherwise no player could log in until the mistake is found.
TEST(LoginSettings, KeepPreviousVersionWhenFileHasMistake) {
    static std::string log;
    log.clear();
    SetLogListener([](LogLevel, std::string_view text) { log += text; });
    TempFolder folder;
    auto assets = Resources::Folder();
    Resources::SetFolder(folder.path);

    FileUtils::WriteToFile(folder.path + "/Server", "login.json", R"({"dynSett": {"guildUnlockLevel": 77}})");
    EXPECT_EQ(ReadLoginSettings().dynSett.guildUnlockLevel, 77);
    FileUtils::WriteToFile(folder.path + "/Server", "login.json", R"({"dynSett": {"guildUnlockLevel": 78,}})");
    EXPECT_EQ(ReadLoginSettings().dynSett.guildUnlockLevel, 77);
    EXPECT_TRUE(log.starts_with("login.json: line 1")) << log;

    Resources::SetFolder(assets);
    SetLogListener(nullptr);
}
