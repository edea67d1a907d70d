#pragma once

#include "Utility/RecordTypes.h"

// A run of the game that has changed the document, with the number of its last change.
struct SessionMark {
    int32_t session = 0;
    int64_t number = 0;
    RECORD(SessionMark, session, number)
};

// The history of a saved game. It shows whether a game is a continuation of another one, or whether both were
// continued separately on two devices.
struct SaveInfo {
    int32_t timesChosen = 0;            // how often a person has gone back to this game by hand
    std::vector<SessionMark> sessions;  // the first one and the last ones, the newest last; empty in saves of older versions
    RECORD(SaveInfo, timesChosen, sessions)

    int64_t Number() const { return sessions.empty() ? 0 : sessions.back().number; }
    void RecordChange(int32_t session, int64_t number);
    // Whether this game is a continuation of `earlier`.
    bool IsContinuationOf(const SaveInfo& earlier) const { return !earlier.sessions.empty() && IsContinuationOf(earlier.sessions.back()); }
    bool IsContinuationOf(const SessionMark& mark) const;
};
