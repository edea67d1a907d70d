#pragma once

class SolitaireEngine;

// An element that opens cards, or brings new ones, sooner or later and whatever the player does.
class IOpensCards {
protected:
    ~IOpensCards() = default;
};

// What may still become of a level.
namespace Outlook {
// Some card lies open, or will by itself. Otherwise whatever the player gets is of no use, but for an undo.
bool CanGoOn(const SolitaireEngine& engine);
// Nobody can, and something is left on the table.
bool IsDeadEnd(const SolitaireEngine& engine);
}  // namespace Outlook
