/*
 * Creates the dealer's prepared cards and switches its effect off. The undo move holds a reference
 * to this one, so it removes exactly the CreatedCards and then reactivates the effect.
 */
#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class CardDealerEffect;

// Puts the cards of a CardDealerEffect onto the table, once.
class CardDealerEffectAction final : public BaseUserAction {
public:
    explicit CardDealerEffectAction(::CardDealerEffect& effect) : CardDealerEffect(effect) {}

    ::CardDealerEffect& CardDealerEffect;
    List<SpawnedCard> CreatedCards;

    bool HasUndo() const override { return _triggered; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnFinish() override;

private:
    // Stays false when ExecuteLogic turns the parent move down, and then HasUndo offers nothing to
    // take back.
    bool _triggered = false;
};

class CardDealerUndoAction final : public BaseUndoAction {
public:
    explicit CardDealerUndoAction(CardDealerEffectAction& action) : Step(action) {}

    CardDealerEffectAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
