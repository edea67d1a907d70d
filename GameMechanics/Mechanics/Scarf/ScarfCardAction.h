#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class ScarfCardEffect;

// Plays a card with a scarf. Checks whether its colour matches the top card of the waste pile, and then lets a
// PlayRegularCardAction play the card.
class ScarfCardAction final : public BaseCardAction {
public:
    ScarfCardAction(::ScarfCardEffect& effect, Card& baseCard) : BaseCardAction(baseCard), ScarfCardEffect(effect) {}

    ::ScarfCardEffect& ScarfCardEffect;

    bool IsUserTriggeredAction() const override { return true; }
    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool _canPlay = false;
};

class ScarfCardUndoAction final : public BaseUndoAction {
public:
    explicit ScarfCardUndoAction(ScarfCardAction& action) : _scarfCardAction(action) {}

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    ScarfCardAction& _scarfCardAction;
};
