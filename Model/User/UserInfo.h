#pragma once

#include "Utility/Record.h"

#include <optional>

// The player's own part of the saved document.
struct UserInfo {
    std::string Username;
    std::vector<int32_t> BadgeIds;  // in the order of unlocking
    int64_t LastVisit = 0;       // at home, by the server's clock
    int64_t LastFirstLogin = 0;  // of a day: it makes levels easier
    RECORD(UserInfo, Username, BadgeIds, LastVisit, LastFirstLogin)

    // For requests: who has no name yet says none.
    std::optional<std::string> FindUsername() const { return Username.empty() ? std::nullopt : std::optional(Username); }
};
