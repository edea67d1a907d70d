#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"

class InterceptAction;

// A table card is played onto the waste, or sent somewhere else by something that forces it.
class PlayRegularCardAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    List<int32_t> BlockingCards;  // the elements it had covered
    int BonusCoins = 0;
    BaseUserAction* ForceAction = nullptr;
    bool AddsStreak = false;  // although it follows from another move
    InterceptAction* Intercept = nullptr;  // a ball of yarn catches the card on its way
    bool HasSetOff = false;  // to waste or stock, where nothing lies on a card; what leaves the level takes all of that along

    bool IsUserTriggeredAction() const override { return !IsChildAction() && _canPlay; }
    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool ShouldAcquireStockMutex() const override;
    bool ShouldAcquireUndoMutex() const override;
    bool IsAwaitedByFactories() const override { return !ForceAction || !ForceAction->TakesCardsLater(); }
    bool IsShowing(const TableElement& element) const override;
    void OnViewEnded(SolitaireEngine& engine) override { ShowUncovered(engine); }
    // What it has uncovered looks as before until the card is seen to leave.
    void ShowUncovered(SolitaireEngine& engine);

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    void HoldUncovered(SolitaireEngine& engine);
    void ClaimRopedCards();
    void PullRopedCards(SolitaireEngine& engine);

    bool _canPlay = false;
    bool _holdsUncovered = false;
    List<Card*> _ropedCards;  // which this play has kept for itself; those that it pulls find none left
};
