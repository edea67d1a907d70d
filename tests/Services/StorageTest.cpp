#include "Services/Preferences/UserKeystore.h"
#include "Services/Secrets/SecretStore.h"
#include "TempFolder.h"

#include <gtest/gtest.h>

#include <sys/stat.h>

TEST(SecretStore, OnlyItsOwnerCanReadIt) {
    TempFolder folder;
    auto usual = umask(0);
    SecretStore::Set("token", "secret");
    umask(usual);
    EXPECT_EQ(SecretStore::Find("token"), "secret");
    struct stat about;
    for (auto [path, mode] : {std::pair{"secrets", 0700u}, {"secrets/token", 0600u}}) {
        ASSERT_EQ(stat(FileUtils::GetFilePath(path).c_str(), &about), 0);
        EXPECT_EQ(about.st_mode & 0777, mode) << path;
    }
    SecretStore::Delete("token");
    EXPECT_EQ(SecretStore::Find("token"), std::nullopt);
}

TEST(UserKeystore, ASwitchKeepsItsDefaultUntilItIsSet) {
    TempFolder folder;
    SmartBoolUserKeystoreEntry hints("HintsEnabledKey", true);
    EXPECT_TRUE(hints.GetValue());
    hints.SetValue(false);
    Preferences::Reload();
    EXPECT_FALSE(SmartBoolUserKeystoreEntry("HintsEnabledKey", true).GetValue());
    UserKeystore::AddLong("points", 5);
    UserKeystore::AddLong("points", 7);
    EXPECT_EQ(UserKeystore::GetLong("points"), 7);
    EXPECT_EQ(Preferences::GetString("points_1"), "7");
}
