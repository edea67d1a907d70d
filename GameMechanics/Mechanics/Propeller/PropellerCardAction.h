#pragma once

#include "GameMechanics/Mechanics/Propeller/PropellerCard.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Removes a propeller card from the table and lets its copter start.
class PropellerCardAction final : public BaseCardAction {
public:
    explicit PropellerCardAction(PropellerCard& card) : BaseCardAction(card), IsZeppelin(card.IsZeppelin()) {}

    const bool IsZeppelin;
    List<int32_t> BlockingCards;  // ids of the elements that the card covered

    bool CanPlay(SolitaireEngine&) const override { return true; }
    bool Success() const override { return _hasStarted; }
    bool HasUndo() const override { return _hasStarted && !_isReleased; }
    bool ShouldAcquireUndoMutex() const override { return true; }
    bool IsAnimating(const TableElement& element) const override { return _hasStarted && !IsUndone && &element == &BaseCard; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool _hasStarted = false;
    // True if a CardCollector has released the card just for this flight. Then the card has never been on the table, and the undo of
    // the collector's move is enough.
    bool _isReleased = false;
};

class PropellerCardUndoAction final : public BaseUndoAction {
public:
    explicit PropellerCardUndoAction(PropellerCardAction& action) : Step(action) {}

    PropellerCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
