#pragma once

#include "Utility/Record.h"

#include <optional>

// The part of the saved document that belongs to UserModel.
struct UserInfo {
    std::string Username;
    std::vector<int32_t> BadgeIds;  // in the order of unlocking
    int64_t LastVisit = 0;       // last time on the home screen, by the server's clock
    int64_t LastFirstLogin = 0;  // the last login that was the first of its day; see DynamicDifficultyModel
    RECORD(UserInfo, Username, BadgeIds, LastVisit, LastFirstLogin)

    // Returns the name for requests to the server, or nothing if the player has no name yet.
    std::optional<std::string> FindUsername() const { return Username.empty() ? std::nullopt : std::optional(Username); }
};
