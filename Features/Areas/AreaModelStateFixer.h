#pragma once

struct UserData;

// Adapts the saved room and the player's stars to the settings at each login. An update may have added or removed rooms and
// pieces, or changed their prices.
class AreaModelStateFixer {
public:
    static bool FixIfNeeded(UserData& userData);  // true when anything has changed
};
