#pragma once

#include "GameMechanics/LevelContext.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class Card;

// Puts a wildcard onto the waste pile. The player has already paid for it.
class BuyWildcardAction final : public BaseUserAction {
public:
    BuyWildcardAction(WildcardBuyType buyType, int64_t price) : BuyType(buyType), Price(price) {}

    const WildcardBuyType BuyType;
    const int64_t Price;
    Card* BoughtCard = nullptr;

    bool HasUndo() const override { return BoughtCard != nullptr; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void PrepareUserAction(SolitaireEngine&) override {}
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine&) override {}
};

// Undoes a BuyWildcardAction: removes the wildcard and gives the player back what it had cost.
class ReturnWildcardToPool final : public BaseUndoAction {
public:
    explicit ReturnWildcardToPool(BuyWildcardAction& action) : Step(action) {}

    BuyWildcardAction& Step;

protected:
    void PrepareUserAction(SolitaireEngine&) override { Step.IsUndone = true; }
    void ExecuteLogic(SolitaireEngine& engine) override;
    void NotifyOfUndo(SolitaireEngine& engine) override;
};
