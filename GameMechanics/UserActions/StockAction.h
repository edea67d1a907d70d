#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Turns the top card of the stock onto the waste.
class StockAction final : public BaseUserAction {
public:
    // Created automatically: drawn because another move left the waste empty.
    explicit StockAction(bool isAutoCreated) : IsAutoCreated(isAutoCreated) {}

    // What uses up waste cards follows its move with this, so that the waste is never left empty.
    // None when the stock is empty, too.
    static StockAction* AddIfWasteIsEmpty(SolitaireEngine& engine, BaseUserAction& owner);

    const bool IsAutoCreated;
    ::WasteCardResult WasteCardResult;
    List<int32_t> MissedCards;   // open cards that could have been played instead
    bool IsInitialCard = false;  // the first card of the level: not told, not taken back

    StockAction* AsStockAction() override { return this; }
    bool IsUserTriggeredAction() const override { return !IsInitialCard; }
    bool HasUndo() const override { return WasteCardResult.BaseCard && !IsInitialCard; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
};
