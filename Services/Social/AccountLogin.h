#pragma once

#include <string>

// What came of a login to an account outside the game.
struct AccountLogin {
    std::string userId;  // empty: refused, or given up
    std::string error;
};
