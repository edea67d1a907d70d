#pragma once

#include "Records/User/User.h"

// A life from another member of the guild, which the player hasn't collected yet.
struct FreeLife {
    int64_t id = 0;
    User fromUser;
    RECORD(FreeLife, id, fromUser)
};
