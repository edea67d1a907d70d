#pragma once

#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Scrolls a tall table down after a move, as far as its lowest card allows.
class ScrollLevelAction final : public BaseUserAction {
public:
    explicit ScrollLevelAction(ScrollLevelEffect& effect) : Effect(effect) {}

    ScrollLevelEffect& Effect;

    bool HasUndo() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    friend class ScrollUndoAction;
    size_t _knownBefore = 0;
};

// Only removes the hiding effects from cards that were new in this move. ScrollLevelEffect scrolls back when the whole move was undone,
// because cards of other follow-up moves may still be on the table now.
class ScrollUndoAction final : public BaseUndoAction {
public:
    explicit ScrollUndoAction(ScrollLevelAction& action) : Step(action) {}

    ScrollLevelAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
