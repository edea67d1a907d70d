#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Removes a fan from the table, and with it up to three of the nearest open cards.
class FanCardAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    List<int32_t> BlockingCards;  // ids of the elements that the fan covered
    List<Card*> FanTargets;       // the nearest one first

    bool CanPlay(SolitaireEngine& engine) const override { return true; }
    bool Success() const override { return _hasBlown; }
    bool HasUndo() const override { return _hasBlown; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool IsCardEligible(const Card& card) const;

    bool _hasBlown = false;
};

class FanCardUndoAction final : public BaseUndoAction {
public:
    explicit FanCardUndoAction(FanCardAction& action) : Step(action) {}

    FanCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
