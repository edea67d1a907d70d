#pragma once

#include "GameMechanics/TableElements/CountingElement.h"

class Card;
class CuttingBoard;

// The board's cards are stacked in a new order and cover each other anew.
class CuttingBoardAction final : public CountingAction {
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

    bool ShouldShowHammer() const;  // when the new order can be seen

    bool ShouldAcquireUndoMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    int Act(SolitaireEngine& engine) override;
    void TakeBackAct(SolitaireEngine& engine, BaseUndoAction& undo) override;

private:
    int64_t _seedBefore = 0;
};

class CuttingBoardUndoAction final : public CountingUndoAction<CuttingBoardAction> {
public:
    using CountingUndoAction::CountingUndoAction;

    bool ExecuteUndoBeforeParent() const override;
};
