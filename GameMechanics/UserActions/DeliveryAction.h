#pragma once

#include "GameMechanics/UserActions/BaseUndoAction.h"

class BaseCardEffect;
class CollectingElement;

// A move that takes a card off the table without playing it. An item on the card, for example a fruit, is delivered in this case, too.
class ICardTaker {
public:
    virtual const Card& TakenCard() const = 0;

protected:
    ~ICardTaker() = default;
};

// Delivers an item on a card, for example a fruit, to the element that collects these items. With the last item this
// element leaves the table.
class DeliveryAction : public BaseUserAction {
public:
    explicit DeliveryAction(BaseCardEffect& ingredient) : IngredientCardEffect(ingredient) {}

    BaseCardEffect& IngredientCardEffect;
    CollectingElement* Target = nullptr;  // null if no element collects the item
    bool HasFilledTarget = false;
    List<int32_t> BlockingCards;  // ids of the elements that the full target no longer covers

    // Returns whether this move takes the card off the table, by playing it or as an ICardTaker.
    static bool IsTaking(const BaseUserAction& move, const Card& card);
    void AddAsFollowUp(BaseUserAction& owner, List<BaseUserAction*>& actions);

    bool HasUndo() const override { return Target != nullptr; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool IsAnimating(const TableElement& element) const override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    // Returns the seconds from the start of the view until a full target has disappeared. Moves of the cards
    // below it are shown only then.
    virtual float SecondsUntilGone() const = 0;

private:
    CollectingElement* FindTarget(SolitaireEngine& engine) const;
};

class DeliveryUndoAction final : public BaseUndoAction {
public:
    explicit DeliveryUndoAction(DeliveryAction& action) : Step(action) {}

    DeliveryAction& Step;
    List<int32_t> BlockingCards;  // ids of the elements that the target covers again

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
