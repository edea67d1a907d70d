#pragma once

#include <string>

struct LevelSettingsBoard;
struct TableElementSettings;

// Checks whether each card and element has what it needs on the board around it. If not, the player could get stuck, or couldn't see why a
// card doesn't open. The game itself accepts a board with such a fault.
class ElementReview {
public:
    static std::string FindFault(const LevelSettingsBoard& board);  // empty if there is none
    static std::string NameOf(const TableElementSettings& element);
};
