#pragma once

// Tells other features whether the player has furnished all rooms. AreasModel sets `Provider`, because features
// don't include each other's models.
struct Rooms {
    static bool AreAllFurnished() { return Provider && Provider(); }
    static inline bool (*Provider)() = nullptr;
};
