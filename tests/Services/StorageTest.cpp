#include "Services/Preferences/UserKeystore.h"
#include "Services/Secrets/SecretStore.h"
#include "TempFolder.h"

#include <gtest/gtest.h>

#include <sys/stat.h>

TEST(SecretStore, FilesAreReadableOnlyByOwner) {
    TempFolder folder;
    auto usual = umask(0);
    SecretStore::Set("token", "older");
    SecretStore::Set("token", "secret");
    EXPECT_EQ(SecretStore::Find("token"), "secret");  // also while it is on its way to the disk
    Preferences::Flush();
    umask(usual);
    Preferences::Reload();
    EXPECT_EQ(SecretStore::Find("token"), "secret");
    struct stat about;
    for (auto [path, mode] : {std::pair{"secrets", 0700u}, {"secrets/token", 0600u}}) {
        ASSERT_EQ(stat(FileUtils::GetFilePath(path).c_str(), &about), 0);
        EXPECT_EQ(about.st_mode & 0777, mode) << path;
    }
    SecretStore::Set("token", "newer");
    SecretStore::Delete("token");
    EXPECT_FALSE(std::filesystem::exists(FileUtils::GetFilePath("secrets/token")));
    EXPECT_EQ(SecretStore::Find("token"), std::nullopt);
}

TEST(UserKeystore, BoolEntryHasDefaultUntilItIsSet) {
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
