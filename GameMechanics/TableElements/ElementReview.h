#pragma once

#include <string>

struct LevelSettingsBoard;
struct TableElementSettings;

// What each mechanic needs of the board around it, or players would be locked in or couldn't see why a card doesn't open. The
// game plays such a board all the same.
class ElementReview {
public:
    static std::string FindFault(const LevelSettingsBoard& board);  // empty when all is clear
    static std::string NameOf(const TableElementSettings& element);
};
