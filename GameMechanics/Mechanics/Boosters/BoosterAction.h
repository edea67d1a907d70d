#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class Card;

// A booster is used on a card. When the card can't take it, nothing happens and nothing is spent. Counters, streaks and
// the like don't count it as a move.
class BoosterAction : public BaseUserAction {
public:
    BoosterAction(RewardType boosterType, Card& targetCard) : BoosterType(boosterType), TargetCard(targetCard) {}

    const RewardType BoosterType;
    Card& TargetCard;
    bool WasFree = false;  // nothing of the player's was spent

    bool IsApplied() const { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    bool ShouldAcquireUndoMutex() const override { return true; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) final;
    void OnExecutedLogic(SolitaireEngine& engine) final;
    void FindAutoCompletedActions(SolitaireEngine& engine) final;

    virtual void Apply(SolitaireEngine& engine) = 0;
    virtual void AddFollowUps(SolitaireEngine& engine) {}
    // The card leaves the table, in whatever way the booster shows.
    BaseUserAction& TakeAway(SolitaireEngine& engine, Card& card, PlaceCardTarget target, float visualDelay);

private:
    bool _canPlay = false;
};

// Gives back what was spent. The cards that were taken away come back by their own undo records.
class BoosterUndoAction : public BaseUndoAction {
public:
    explicit BoosterUndoAction(BoosterAction& action) : OwnerAction(action) {}

    BoosterAction& OwnerAction;

protected:
    void OnExecutedLogic(SolitaireEngine& engine) override;
};

// One was bought for coins, which have been paid already.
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
    void PrepareUserAction(SolitaireEngine&) override { Step.IsTakenBack = true; }
    void ExecuteLogic(SolitaireEngine& engine) override;
    void Tell(SolitaireEngine&) override {}
};
