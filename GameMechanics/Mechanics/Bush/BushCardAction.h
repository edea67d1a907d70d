#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class BushElement;

// Lets a bush throw ivy (the Oyster effect) onto other cards after a card on the bush was played. Also removes the bush from the table
// when the last card on it has gone, whatever has taken that card.
class BushCardAction final : public BaseUserAction {
public:
    BushCardAction(BushElement& bush, Card* playedCard);

    BushElement& Bush;
    Card* const PlayedCard;  // null: only removes the bush
    List<AcquiredEffect> AcquiredEffects;
    List<int32_t> BlockingCards;  // ids of the elements that the bush had covered
    CardRandomnessProvider RandomBefore;

    bool HasLeft() const { return _hasLeft; }
    bool HasUndo() const override { return PlayedCard || _hasLeft; }
    bool IsAnimating(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    static List<Card*, 16> FindTargetCards(SolitaireEngine& engine);

    bool _hasLeft = false;
};

class BushCardUndoAction final : public BaseUndoAction {
public:
    explicit BushCardUndoAction(BushCardAction& action) : Step(action) {}

    BushCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
