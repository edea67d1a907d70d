#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"

class InterceptAction;

// Plays a card of the table onto the waste pile. If another move forces this one, the card can also go into the stock or leave the level.
class PlayRegularCardAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    List<int32_t> BlockingCards;  // ids of the elements that the card had covered
    int BonusCoins = 0;
    BaseUserAction* ForceAction = nullptr;  // the move that takes the card by force, for example that of a copter or booster
    bool AddsStreak = false;  // true: counts for the streak, although it is a follow-up move
    InterceptAction* Intercept = nullptr;  // set if a semaphore catches the card on its way
    // True once the view of a forced card has started to fly to the waste pile or the stock, where no effects are shown. Stays false
    // for a card that leaves the level, because its effects leave with it.
    bool HasStartedFlying = false;

    bool IsUserTriggeredAction() const override { return !IsChildAction() && _hasPlayed; }
    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _hasPlayed; }
    bool HasUndo() const override { return _hasPlayed; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool ShouldAcquireStockMutex() const override;
    bool ShouldAcquireUndoMutex() const override;
    bool IsAwaitedByFactories() const override { return !ForceAction || !ForceAction->TakesCardsLater(); }
    bool IsAnimating(const TableElement& element) const override;
    void OnViewEnded(SolitaireEngine& engine) override { ResumeUncoveredViews(engine); }
    // Resumes the view updates of the uncovered elements, which are paused until the player sees the card leave.
    void ResumeUncoveredViews(SolitaireEngine& engine);

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    void PauseUncoveredViews(SolitaireEngine& engine);
    void ReserveRopedCards();
    void PullRopedCards(SolitaireEngine& engine);

    bool _hasPlayed = false;
    bool _hasPausedViews = false;
    // All cards of the rope, if this move has reserved them. The follow-up moves that play the other cards reserve none.
    List<Card*> _ropedCards;
};
