#pragma once

#include "GameMechanics/UserActions/StepAction.h"

class Card;
class CuttingBoard;

// Restacks the cards of a CuttingBoard in a random order and calculates which of them cover each other now.
class CuttingBoardAction final : public StepAction {
public:
    explicit CuttingBoardAction(::CuttingBoard& board);

    // The state of a card before the shuffle.
    struct CardShuffleInfo {
        Card* MyCard;
        List<int32_t> BlockedBy;
        int CardIndex;
        int IndexOnBoard;  // index in the board's MyCards()
    };

    ::CuttingBoard& CuttingBoard;
    List<CardShuffleInfo, 1> ShuffleInfos;  // the lowest card first
    int64_t SeedBefore = 0;

    bool CanBeSeen() const { return _hasCoveredCards; }  // true if some cards still cover others afterwards

    bool ShouldAcquireUndoMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    void Step(SolitaireEngine& engine) override;

private:
    void FillShuffleInfos();
    void MoveOpenCardsToBottom();
    void RestackCards();

    bool _hasCoveredCards = false;
};

class CuttingBoardUndoAction final : public BaseUndoAction {
public:
    explicit CuttingBoardUndoAction(CuttingBoardAction& step) : Step(step) {}

    CuttingBoardAction& Step;

    // True if the parent move had removed a card that lay on the restacked cards. Before that card returns, they must
    // be in their old order again.
    bool ExecuteUndoBeforeParent() const override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
