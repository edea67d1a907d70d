#pragma once

#include "GameMechanics/UserActions/StepAction.h"

class Card;
class CuttingBoard;

// The board's cards are stacked in a new order and cover each other anew.
class CuttingBoardAction final : public StepAction {
public:
    explicit CuttingBoardAction(CuttingBoard& board);

    // A card as it was before.
    struct CardShuffleInfo {
        Card* MyCard;
        List<int32_t> BlockedBy;
        int CardIndex;
        int Place;  // in the board's list
    };

    ::CuttingBoard& CuttingBoard;
    List<CardShuffleInfo, 1> ShuffleInfos;  // the lowest first
    int64_t SeedBefore = 0;

    bool CanBeSeen() const { return _canBeSeen; }  // some of its cards still cover others

    bool ShouldAcquireUndoMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    void Step(SolitaireEngine& engine) override;

private:
    bool _canBeSeen = false;
};

class CuttingBoardUndoAction final : public BaseUndoAction {
public:
    explicit CuttingBoardUndoAction(CuttingBoardAction& step) : Step(step) {}

    CuttingBoardAction& Step;

    // The card that comes back must find the others as it left them.
    bool ExecuteUndoBeforeParent() const override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
