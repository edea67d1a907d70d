#pragma once

#include "Records/User/User.h"

// A life from a guild mate, not yet taken.
struct FreeLife {
    int64_t id = 0;
    User fromUser;
    RECORD(FreeLife, id, fromUser)
};
