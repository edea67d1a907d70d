#pragma once

class SolitaireEngine;

// Marks a table element that adds new cards by itself, whatever the player does.
class IAddsCards {
protected:
    ~IAddsCards() = default;
};

// Marks a table element that changes by itself which of its cards cover each other.
class IRestacksCards {
protected:
    ~IRestacksCards() = default;
};

// Tells whether the player can still continue a level.
namespace DeadEndCheck {
// Returns true if the player can reach a card now, or if the table elements will uncover or add one by themselves. If it returns false,
// only an undo helps, whatever the player buys or uses.
bool CanContinue(const SolitaireEngine& engine);
// Returns true if CanContinue() is false and something is left on the table.
bool IsDeadEnd(const SolitaireEngine& engine);
// Returns false if all open cards are on the hidden part of a LuggageTrack, a belt that goes round. A wildcard is useless then: the belt
// only moves when the player draws a card, and the drawn card covers the wildcard. Boosters and power-ups can't take hidden cards either.
bool IsAnyCardVisible(const SolitaireEngine& engine);
}  // namespace DeadEndCheck
