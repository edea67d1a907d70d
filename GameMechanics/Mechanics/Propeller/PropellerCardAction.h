#pragma once

#include "GameMechanics/Mechanics/Propeller/PropellerCard.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// A propeller card leaves the table, and its copter takes off.
class PropellerCardAction final : public BaseCardAction {
public:
    explicit PropellerCardAction(PropellerCard& card) : BaseCardAction(card), IsZeppelin(card.IsZeppelin()) {}

    const bool IsZeppelin;
    List<int32_t> BlockingCards;  // what the card covered

    bool CanPlay(SolitaireEngine&) const override { return true; }
    bool Success() const override { return _hasStarted; }
    bool HasUndo() const override { return _hasStarted && !_isReleased; }
    bool ShouldAcquireUndoMutex() const override { return true; }
    bool IsShowing(const TableElement& element) const override { return _hasStarted && !IsTakenBack && &element == &BaseCard; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool _hasStarted = false;
    bool _isReleased = false;  // by a collector, just for this: it never lay on the table, and goes back with all others
};

class PropellerCardUndoAction final : public BaseUndoAction {
public:
    explicit PropellerCardUndoAction(PropellerCardAction& action) : Step(action) {}

    PropellerCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
