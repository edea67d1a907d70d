#pragma once

#include "Utility/Record.h"

// What the player has got of a competition, and must not get again. Saved together with the gifts.
struct CompetitionReceipt {
    std::string competition;
    int64_t joinedId = 0, claimedId = 0;  // the last ones of which the gifts were given
    RECORD(CompetitionReceipt, competition, joinedId, claimedId)
};
