#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Removes a bundle of extra cards from the table and puts the cards into the stock.
class ExtraCardAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    List<Card*, 16> StockCards;
    List<int32_t> BlockingCards;  // ids of the elements that the bundle covered

    bool CanPlay(SolitaireEngine& engine) const override { return BaseCard.IsOpen() && BaseCard.InTable(); }
    bool Success() const override { return _isOpened; }
    bool HasUndo() const override { return _isOpened; }
    bool ShouldAcquireUndoMutex() const override { return true; }
    bool ShouldAcquireStockMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool _isOpened = false;
};

class ExtraCardUndoAction final : public BaseUndoAction {
public:
    explicit ExtraCardUndoAction(ExtraCardAction& action) : Step(action) {}

    ExtraCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
