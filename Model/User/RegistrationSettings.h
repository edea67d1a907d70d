#pragma once

#include <memory>

struct UserData;

// Creates the document of a new player.
struct RegistrationSettings {
    static std::unique_ptr<UserData> GenerateRegistrationData();
};
