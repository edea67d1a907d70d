#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class IceAreaCardEffect;

// A sheet of ice over several cards. If the player removes a layer from one card, it is removed from all of them. The sheet leaves the
// table with its last layer or with its last card.
class IceAreaElement final : public TableElement {
public:
    IceAreaElement(SolitaireEngine& engine, IceAreaSettings& settings);

    IceAreaSettings& SettingsInfo;
    int LayerCount;

    void SetLayers(int count);

    std::string Describe() const override;
    bool IgnoreForWinCondition() const override { return true; }
    int InitializationOrder() const override { return 0; }
    void OnInitialized() override;

protected:
    bool ReportInTable() const override;

private:
    List<IceAreaCardEffect*, 8> _covers;  // one for each card, including cards that have left the table
    CardEffectSettings _effectSettings;
};
