#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/Bomb/BombCardEffect.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/DeliveryAction.h"

// Removes the card of a bomb from the table and puts three others in its place.
class BombExplodeUserAction final : public BaseUserAction, public ICardTaker {
public:
    explicit BombExplodeUserAction(::BombCardEffect& effect) : BombCard(*effect.MyCard), BombCardEffect(effect) {}

    Card& BombCard;
    ::BombCardEffect& BombCardEffect;
    List<int32_t> OwnerBlockedElements;
    List<SpawnedCard> SpawnedCards;  // empty if something else had taken the card before

    const Card& TakenCard() const override { return BombCard; }
    bool HasUndo() const override { return !SpawnedCards.empty(); }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool IsAnimating(const TableElement& element) const override { return &element == &BombCard; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
};

class BombExplodeUndoAction final : public BaseUndoAction {
public:
    explicit BombExplodeUndoAction(BombExplodeUserAction& action) : Step(action) {}

    BombExplodeUserAction& Step;

    // True if the bomb's card has replaced another one. The parent move may have created this card. So this undo must run before the
    // undo of the parent removes the card.
    bool ExecuteUndoBeforeParent() const override { return Step.BombCard.Replaces; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
