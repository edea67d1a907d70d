#include "Model/User/UserModel.h"
#include "Services/Analytics/GameVersion.h"

#include <gtest/gtest.h>

TEST(GameUpdate, DependsOnBuildNumberOfPhone) {
    EXPECT_TRUE(GameVersion::IsOlderThan(717, /*ownBuildNumber=*/716));
    EXPECT_FALSE(GameVersion::IsOlderThan(716, /*ownBuildNumber=*/716));
    EXPECT_FALSE(GameVersion::IsOlderThan(0, /*ownBuildNumber=*/716));
}

// Otherwise one number in the server's login.json would lock out all players on desktops, even those with the newest version.
TEST(GameUpdate, IsNeverRequiredOnDesktop) {
    auto& user = UserModel::Instance();
    auto& settings = user.DynamicSettings.platformSettings;
    settings.latestBuildVersion = settings.minRequiredBuildVersion = 1000;
    EXPECT_FALSE(user.CanUpdateGame());
    EXPECT_FALSE(user.ShouldUpdateGame());
    settings = {};
}
