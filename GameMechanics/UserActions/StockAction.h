#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Draws the top card of the stock onto the waste.
class StockAction final : public BaseUserAction {
public:
    // isAutoCreated: it is a follow-up of a move that has left the waste empty.
    explicit StockAction(bool isAutoCreated) : IsAutoCreated(isAutoCreated) {}

    // Adds a draw to a move that uses up waste cards, so that the waste is never left empty. Returns null if the
    // waste isn't empty, or the stock is, too.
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
