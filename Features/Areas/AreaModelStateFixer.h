#pragma once

struct UserData;

// Brings the room that is being furnished, its settings and the player's stars together at each login: rooms and pieces come,
// go and change their prices with updates.
class AreaModelStateFixer {
public:
    static bool FixIfNeeded(UserData& userData);  // true when anything has changed
};
