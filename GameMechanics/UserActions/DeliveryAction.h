#pragma once

#include "GameMechanics/UserActions/BaseUndoAction.h"

class BaseCardEffect;
class CollectingElement;

// A move that is no play and takes a card off the table all the same: what lies on it is on its way, too.
class ICardTaker {
public:
    virtual const Card& TakenCard() const = 0;

protected:
    ~ICardTaker() = default;
};

// What has lain on a card arrives at the element that collects it. With the last piece that element leaves the table.
class DeliveryAction : public BaseUserAction {
public:
    explicit DeliveryAction(BaseCardEffect& ingredient) : IngredientCardEffect(ingredient) {}

    BaseCardEffect& IngredientCardEffect;
    CollectingElement* Target = nullptr;  // none when nobody collects it
    bool HasFilled = false;
    List<int32_t> BlockingCards;  // what lies free now that the target is full

    // Whether that move takes the card off the table: by a play, or as an ICardTaker.
    static bool IsTaking(const BaseUserAction& move, const Card& card);
    void FollowFrom(BaseUserAction& owner, List<BaseUserAction*>& actions);

    bool HasUndo() const override { return Target != nullptr; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool IsShowing(const TableElement& element) const override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    // From the start of its view until a full target has gone: only then what lay below it is seen to act.
    virtual float SecondsUntilGone() const = 0;

private:
    CollectingElement* FindTarget(SolitaireEngine& engine) const;
};

class DeliveryUndoAction final : public BaseUndoAction {
public:
    explicit DeliveryUndoAction(DeliveryAction& action) : Step(action) {}

    DeliveryAction& Step;
    List<int32_t> BlockingCards;  // what the target covers again

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
