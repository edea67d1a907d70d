#include "SmallDisk.h"
#include "TempFolder.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

TEST(FileUtils, NamesStayInsideTheirFolder) {
    for (auto name : {"save", "a/b.json", "..hidden", "a..b"})
        EXPECT_TRUE(FileUtils::IsSafeRelativePath(name)) << name;
    for (auto name : {"", "/etc/passwd", "..", "../save", "a/../../b", "a//b", "./a", "a/", "a\\b"})
        EXPECT_FALSE(FileUtils::IsSafeRelativePath(name)) << name;
    EXPECT_FALSE(FileUtils::IsSafeRelativePath(std::string_view("a\0b", 3)));
}

TEST(FileUtils, AFailedWriteLeavesTheOldFile) {
    TempFolder folder;
    FileUtils::WriteToFile(folder.path, "deep/save", "old");
    for (auto access : {SmallDisk::Access::ReadWrite, SmallDisk::Access::ReadOnly}) {
        SmallDisk disk(folder.path, 1000, access);
        EXPECT_THROW(FileUtils::WriteToFile(folder.path, "deep/save", std::string(5000, 'x')), std::system_error);
    }
    EXPECT_EQ(FileUtils::ReadFromFile("deep/save"), "old");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path + "/deep"), {}), 1);
}

TEST(FileUtils, WriteToFileDoesNotFollowSymbolicLinks) {
    TempFolder folder;
    FileUtils::WriteToFile(folder.path, "other", "untouched");
    std::filesystem::create_symlink("other", folder.path + "/save.new");
    FileUtils::WriteToFile(folder.path, "save", "new");
    EXPECT_EQ(FileUtils::ReadFromFile("other"), "untouched");
    EXPECT_EQ(FileUtils::ReadFromFile("save"), "new");
    EXPECT_FALSE(std::filesystem::is_symlink(folder.path + "/save"));
}

TEST(FileUtils, FileStaysCompleteWhenWriterIsKilled) {
    TempFolder folder;
    std::string texts[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    FileUtils::WriteToFile(folder.path, "save", texts[0]);
    for (int round = 0; round < 15; ++round) {
        pid_t child = fork();
        ASSERT_GE(child, 0);  // kill(-1) would end all processes of this user
        if (child == 0) {
            for (int i = 0;; ++i)
                FileUtils::WriteToFile(folder.path, "save", texts[i % 2]);
        }
        usleep(2000 + 1700 * round % 9000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        auto text = FileUtils::ReadFromFile("save");
        ASSERT_TRUE(text == texts[0] || text == texts[1]) << text->size();
    }
}

TEST(FileUtils, DataFolderStaysLockedUntilProcessEnds) {
    TempFolder folder;
    pid_t other = fork();
    ASSERT_GE(other, 0);
    if (other == 0) {
        bool isHeld = FileUtils::LockDataFolder(0);
        FileUtils::WriteToFile(folder.path, "state", isHeld ? "held" : "refused");
        pause();
    }
    while (!FileUtils::ReadFromFile("state"))
        usleep(1000);
    EXPECT_EQ(FileUtils::ReadFromFile("state"), "held");
    EXPECT_FALSE(FileUtils::LockDataFolder(0.05));
    kill(other, SIGKILL);
    EXPECT_TRUE(FileUtils::LockDataFolder(10));
    waitpid(other, nullptr, 0);
}

TEST(Preferences, KeepTheirValuesForTheNextStart) {
    TempFolder folder;
    EXPECT_FALSE(Preferences::HasKey("coins"));
    EXPECT_EQ(Preferences::GetInt("coins"), 0);
    Preferences::SetInt("coins", INT64_MIN);
    Preferences::SetFloat("volume", 0.1);
    Preferences::SetString("a/../b", "text");
    Preferences::SetInt("gone", 1);
    Preferences::DeleteKey("gone");
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("coins"), INT64_MIN);
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.1);
    EXPECT_EQ(Preferences::GetString("a/../b"), "text");
    EXPECT_FALSE(Preferences::HasKey("gone"));
}

TEST(Preferences, FailedWriteIsRepeatedWhenDiskHasSpaceAgain) {
    TempFolder folder;
    Preferences::SetString("save", "old");
    Preferences::Flush();
    {
        SmallDisk disk(folder.path, 1000);
        Preferences::SetString("save", std::string(5000, 'x'));
        Preferences::SetInt("small", 1);
        EXPECT_FALSE(Preferences::Flush());
        EXPECT_EQ(FileUtils::ReadFromFile("preferences/save"), "old");
        EXPECT_EQ(FileUtils::ReadFromFile("preferences/small"), "1");
    }
    EXPECT_TRUE(Preferences::Flush());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetString("save").size(), 5000u);
}
