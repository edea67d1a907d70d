#pragma once

#include <string>

struct LevelSettingsBoard;
struct TableElementSettings;

// Checks whether each mechanic has what it needs around it. If not, the player could get stuck, or couldn't see why a card doesn't open.
// The game itself accepts such a board.
class ElementReview {
public:
    static std::string FindFault(const LevelSettingsBoard& board);  // empty if there is none
    static std::string NameOf(const TableElementSettings& element);
};
