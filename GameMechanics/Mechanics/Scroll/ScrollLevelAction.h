#pragma once

#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// After every move the table comes down as far as its lowest card allows.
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

// The table is looked at when the whole move has been taken back: until then cards of other follow-ups lie there.
class ScrollUndoAction final : public BaseUndoAction {
public:
    explicit ScrollUndoAction(ScrollLevelAction& action) : Step(action) {}

    ScrollLevelAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
