#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class BushElement;

// A card of a hedge was played, so the hedge throws ivy. If that was its last card it goes, as it does when that card has
// left in another way.
class BushCardAction final : public BaseUserAction {
public:
    BushCardAction(BushElement& bush, Card* playedCard);

    BushElement& Bush;
    Card* const PlayedCard;  // none: the hedge only goes
    List<AcquiredEffect> AcquiredEffects;
    List<int32_t> BlockingCards;  // the elements that it had covered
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
