#pragma once

#include "GameMechanics/Mechanics/RedCarpet/RedCarpet.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Removes the next condition of a carpet after a fitting card was played, and uncovers some of the cards below the carpet.
class RedCarpetAction final : public BaseUserAction {
public:
    RedCarpetAction(RedCarpet& carpet, const PlayRegularCardAction& play) : _redCarpet(carpet), _play(play) {}

    CarpetCondition* AppliedCondition = nullptr;  // null if the carpet's next condition is already another one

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
