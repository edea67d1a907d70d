#pragma once

#include <string>

// The result of a login to an external account such as Facebook.
struct AccountLogin {
    std::string userId;  // empty if the login was refused or cancelled
    std::string error;
};
