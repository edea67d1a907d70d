#pragma once

#include "Utility/Record.h"

#include <vector>

// Remembers which gifts and prizes of one kind of competition the player has got, so that none is given twice. Saved in the player's
// document, together with these gifts.
struct CompetitionReceipt {
    std::string competition;
    int64_t joinedId = 0, claimedId = 0;  // the last competitions whose joining gift or prize was given
    // Ids of a few earlier competitions. A player who changes between a friend's server and the device's own server gets the same
    // competitions again.
    std::vector<int64_t> joinedBefore, claimedBefore;
    RECORD(CompetitionReceipt, competition, joinedId, claimedId, joinedBefore, claimedBefore)

    bool HasJoined(int64_t id) const;
    bool HasClaimed(int64_t id) const;
    void MarkJoined(int64_t id);
    void MarkClaimed(int64_t id);
};
