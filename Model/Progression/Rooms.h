#pragma once

// Whether there is anything left to furnish. The rooms know, and whoever waits for the end of the journey asks here.
struct Rooms {
    static bool AreAllFurnished() { return Ask && Ask(); }
    static inline bool (*Ask)() = nullptr;
};
