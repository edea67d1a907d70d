#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class Card;

// Uses a booster on a card. If the booster can't be used on this card, nothing happens and nothing is spent. Counters and streaks don't
// count the use of a booster as a move.
class BoosterAction : public BaseUserAction {
public:
    BoosterAction(RewardType boosterType, Card& targetCard) : BoosterType(boosterType), TargetCard(targetCard) {}

    const RewardType BoosterType;
    Card& TargetCard;
    bool WasFree = false;  // a free use: the player's own supply stays as it was

    bool IsApplied() const { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    bool ShouldAcquireUndoMutex() const override { return true; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) final;
    void OnExecutedLogic(SolitaireEngine& engine) final;
    void FindAutoCompletedActions(SolitaireEngine& engine) final;

    virtual void Apply(SolitaireEngine& engine) = 0;
    virtual void AddFollowUps(SolitaireEngine& engine) {}
    // Adds and returns a follow-up move that takes the card off the table.
    BaseUserAction& AddRemovalMove(SolitaireEngine& engine, Card& card, PlaceCardTarget target, float visualDelay);

private:
    bool _canPlay = false;
};

// Gives the booster back to the player. The cards that the booster had taken are returned by undo records of their own.
class BoosterUndoAction : public BaseUndoAction {
public:
    explicit BoosterUndoAction(BoosterAction& action) : OwnerAction(action) {}

    BoosterAction& OwnerAction;

protected:
    void OnExecutedLogic(SolitaireEngine& engine) override;
};

// The player has bought a booster and already paid for it. This move only counts the purchase and makes an undo possible.
class BuyBoosterAction final : public BaseUserAction {
public:
    BuyBoosterAction(RewardType boosterType, int64_t price) : BoosterType(boosterType), Price(price) {}

    const RewardType BoosterType;
    const int64_t Price;

    bool HasUndo() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void PrepareUserAction(SolitaireEngine&) override {}
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine&) override {}
    void FindAutoCompletedActions(SolitaireEngine&) override {}
};

class BuyBoosterUndoAction final : public BaseUndoAction {
public:
    explicit BuyBoosterUndoAction(BuyBoosterAction& action) : Step(action) {}

    BuyBoosterAction& Step;

protected:
    void PrepareUserAction(SolitaireEngine&) override { Step.IsUndone = true; }
    void ExecuteLogic(SolitaireEngine& engine) override;
    void NotifyOfUndo(SolitaireEngine&) override {}
};
