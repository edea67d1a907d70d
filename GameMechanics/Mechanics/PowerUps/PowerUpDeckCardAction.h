#pragma once

#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Lets a power-up on top of the waste pile take the tapped card. This uses up the power-up. If the power-up can't take the card, nothing
// happens, and the player can tap another card. Counters and streaks don't count this as a move.
class PowerUpDeckCardAction : public BaseCardAction {
public:
    PowerUpDeckCardAction(PowerUpDeckCard& deckCard, Card& targetCard) : BaseCardAction(targetCard), DeckCard(deckCard) {}

    PowerUpDeckCard& DeckCard;

    bool CanPlay(SolitaireEngine&) const override { return DeckCard.CanBeUsedOn(BaseCard); }
    bool Success() const override { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    bool ShouldAcquireUndoMutex() const override { return true; }
    bool ImpactCardMastery() const override { return false; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

    void Undo(SolitaireEngine& engine);
    void LogCurrency(SolitaireEngine& engine, int32_t amount) const;

protected:
    void ExecuteLogic(SolitaireEngine& engine) final;
    void OnExecutedLogic(SolitaireEngine& engine) final;
    void FindAutoCompletedActions(SolitaireEngine& engine) final;
    virtual void AddFollowUps(SolitaireEngine& engine) = 0;  // adds the moves that take the card

private:
    bool _canPlay = false;
};

// Puts the power-up back onto the waste pile. The undo records of the moves that took the card put it back onto the table.
class PowerUpDeckCardUndo final : public BaseUndoAction {
public:
    explicit PowerUpDeckCardUndo(PowerUpDeckCardAction& action) : Step(action) {}

    PowerUpDeckCardAction& Step;

    bool IsBlocking() const override { return true; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override { Step.Undo(engine); }
    void OnExecutedLogic(SolitaireEngine& engine) override { Step.LogCurrency(engine, -1); }
};
