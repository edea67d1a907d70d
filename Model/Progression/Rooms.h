#pragma once

// Tells other features whether the player has furnished all rooms. AreasModel sets `Ask`, because features
// don't include each other's models.
struct Rooms {
    static bool AreAllFurnished() { return Ask && Ask(); }
    static inline bool (*Ask)() = nullptr;
};
