#pragma once

#include "GameMechanics/Mechanics/RedCarpet/RedCarpet.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// A carpet gets the card that it wanted, and frees some of those below it.
class RedCarpetAction final : public BaseUserAction {
public:
    RedCarpetAction(RedCarpet& carpet, const PlayRegularCardAction& play) : _redCarpet(carpet), _play(play) {}

    CarpetCondition* AppliedCondition = nullptr;  // none: it wanted another card by then

    bool HasUndo() const override { return AppliedCondition; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    RedCarpet& _redCarpet;
    const PlayRegularCardAction& _play;
};

class RedCarpetUndoAction final : public BaseUndoAction {
public:
    RedCarpetUndoAction(RedCarpet& carpet, CarpetCondition& condition) : AppliedCondition(condition), _redCarpet(carpet) {}

    CarpetCondition& AppliedCondition;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    RedCarpet& _redCarpet;
};
