#pragma once

#include "Utility/RecordTypes.h"

// A session that changed the document, with the number of its last change.
struct SessionMark {
    int32_t session = 0;
    int64_t number = 0;
    RECORD(SessionMark, session, number)
};

// Tells the games apart that one player has on several devices.
struct SaveInfo {
    int32_t timesChosen = 0;            // by a person who went back to this game
    std::vector<SessionMark> sessions;  // the first and the last ones, the newest at the end; none in older games
    RECORD(SaveInfo, timesChosen, sessions)

    int64_t Number() const { return sessions.empty() ? 0 : sessions.back().number; }
    void Mark(int32_t session, int64_t number);
    // Whether this game has gone on from that one.
    bool Contains(const SaveInfo& earlier) const { return !earlier.sessions.empty() && Contains(earlier.sessions.back()); }
    bool Contains(const SessionMark& mark) const;
};
