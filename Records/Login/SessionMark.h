#pragma once

#include "Utility/Record.h"

// A run of the game that has changed the document, with the number of its last change.
struct SessionMark {
    int32_t session = 0;
    int64_t number = 0;
    RECORD(SessionMark, session, number)
};
