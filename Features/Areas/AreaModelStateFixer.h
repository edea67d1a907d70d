#pragma once

struct UserData;

// Adapts the saved room and the player's stars to the settings at each login. An update of the game may have added or removed rooms
// or pieces of furniture, or changed prices.
class AreaModelStateFixer {
public:
    static bool FixIfNeeded(UserData& userData);  // returns whether userData was changed
};
