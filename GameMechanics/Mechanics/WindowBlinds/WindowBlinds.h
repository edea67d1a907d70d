#pragma once

#include "GameMechanics/Mechanics/WindowBlinds/WindowBlindsSettings.h"
#include "GameMechanics/OpenCloseCycle.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseCardEffect;

// Blinds in front of a group of cards. They open and close by themselves after fixed numbers of moves. While they are closed, the cards
// behind them can't be played. A wildcard that the player buys opens them early. They leave the table with their last card.
class WindowBlinds final : public TableElement {
public:
    WindowBlinds(SolitaireEngine& engine, WindowBlindsSettings& settings);

    WindowBlindsSettings& SettingsInfo;
    List<BaseCardEffect*, 8> Covers;  // one for each card behind the blinds, including cards that have left the table

    bool BlindsOpen() const { return _cycle.IsOpen(); }
    int Counter() const { return _cycle.Counter(); }  // moves until the blinds open or close

    std::string Describe() const override { return _cycle.Describe(); }
    bool IgnoreForWinCondition() const override { return true; }
    void OnInitialized() override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override { _cycle.Restore(undo); }
    void OnBuyWildcard(BuyWildcardAction& action) override;

protected:
    bool ReportInTable() const override;

private:
    OpenCloseCycle _cycle;
    CardEffectSettings _effectSettings;
};
