#pragma once

#include "GameMechanics/Mechanics/PairCard/PairCard.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Waters a cactus: both cards leave the table, and a larger cactus takes the place of the target card. Counters and streaks
// don't count this as a move.
class PairCardAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    Card* TargetCard = nullptr;
    PairCard* WaterPot = nullptr;
    PairCard* CactusCard = nullptr;
    PairCard* NewCactusCard = nullptr;  // null if the cactus was complete
    List<int32_t> BaseCardBlocked, TargetCardBlocked;
    List<BaseCardEffect*, 2> OldEffects;         // of TargetCard
    List<TableElement*, 16> ElementsBeforeMove;  // all cards and elements of the table; they are notified of the changes

    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return true; }
    bool HasUndo() const override { return _canPlay; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine&) override {}
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    Card* FindTargetCard(SolitaireEngine& engine) const;
    void GrowCactus(SolitaireEngine& engine);

    bool _canPlay = false;
};

class UndoPairCardAction final : public BaseUndoAction {
public:
    explicit UndoPairCardAction(PairCardAction& action) : Step(action) {}

    PairCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
