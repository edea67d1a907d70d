#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Draws the top card of the stock onto the waste pile.
class StockAction final : public BaseUserAction {
public:
    // isAutoCreated: true if this is the follow-up move of a move that has left the waste pile empty.
    explicit StockAction(bool isAutoCreated) : IsAutoCreated(isAutoCreated) {}

    // Adds a draw to a move that uses up cards of the waste pile, so that the pile is never left empty. Returns null if the waste pile
    // isn't empty, or if the stock is empty, too.
    static StockAction* AddIfWasteIsEmpty(SolitaireEngine& engine, BaseUserAction& owner);

    const bool IsAutoCreated;
    ::WasteCardResult WasteCardResult;
    List<int32_t> MissedCards;   // ids of cards that could have been played instead
    bool IsInitialCard = false;  // the first card of the level: triggers no events, can't be undone

    StockAction* AsStockAction() override { return this; }
    bool IsUserTriggeredAction() const override { return !IsInitialCard; }
    bool HasUndo() const override { return WasteCardResult.BaseCard && !IsInitialCard; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
};
