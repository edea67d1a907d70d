#pragma once

#include <memory>

struct UserData;

// The document of a player who has none yet.
struct RegistrationSettings {
    static std::unique_ptr<UserData> GenerateRegistrationData();
};
