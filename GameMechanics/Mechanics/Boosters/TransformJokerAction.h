#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"

// Replaces a card by a double joker. The joker takes over the card's effects, except those that a joker can't have.
class TransformJokerAction final : public BoosterAction {
public:
    explicit TransformJokerAction(Card& targetCard) : BoosterAction(RewardType::HappyJoker, targetCard) {}

    Card* TransformCard = nullptr;  // the new joker
    List<int32_t> BlockingIds;      // ids of the elements that the card covered and the joker covers now
    List<BaseCardEffect*, 2> OldEffects;
    List<TableElement*, 16> NotifiedElements;  // the elements that are notified of the replacement

    float SecondsCardStaysVisible(const Card& card) const override { return &card == TransformCard ? 1.4f : 0; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void Apply(SolitaireEngine& engine) override;
};

class TransformCardUndoAction final : public BoosterUndoAction {
public:
    using BoosterUndoAction::BoosterUndoAction;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
