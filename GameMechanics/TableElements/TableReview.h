#pragma once

#include <string>

struct LevelSettingsBoard;

// Looks at the table of a level as a player would. It may be playable and still not good enough.
class TableReview {
public:
    // What one would stumble over: hidden cards, and such that touch so little that one can't tell what covers what. Empty when
    // all is clear.
    static std::string FindFault(const LevelSettingsBoard& board);
};
