#pragma once

#include "Utility/Record.h"

#include <vector>

// What the player has got of a competition, and must not get again. Saved together with the gifts.
struct CompetitionReceipt {
    std::string competition;
    int64_t joinedId = 0, claimedId = 0;  // the last ones of which the gifts were given
    std::vector<int64_t> joinedBefore, claimedBefore;  // who also plays on a friend's server comes back to the one at home
    RECORD(CompetitionReceipt, competition, joinedId, claimedId, joinedBefore, claimedBefore)

    bool HasJoined(int64_t id) const;
    bool HasClaimed(int64_t id) const;
    void NoteJoined(int64_t id);
    void NoteClaimed(int64_t id);
};
