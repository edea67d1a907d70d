#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class BushElement;

// Lets a hedge throw ivy after one of its cards was played. Also removes the hedge from the table when its last card has
// gone, whatever has taken that card.
class BushCardAction final : public BaseUserAction {
public:
    BushCardAction(BushElement& bush, Card* playedCard);

    BushElement& Bush;
    Card* const PlayedCard;  // null: only removes the hedge
    List<AcquiredEffect> AcquiredEffects;
    List<int32_t> BlockingCards;  // ids of the elements that it had covered
    CardRandomnessProvider RandomBefore;

    bool HasLeft() const { return _hasLeft; }
    bool HasUndo() const override { return PlayedCard || _hasLeft; }
    bool IsShowing(const TableElement& element) const override;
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
