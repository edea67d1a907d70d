#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

struct WindowBlindsSettings final : TableElementSettings {
    WindowBlindsSettings() { ElementType = TableElementType::WindowBlinds; }

    List<int32_t> BlockingCards;  // ids of the cards behind the blinds
    BoxEffectSettings CycleSettings;
    RECORD_OF_BASE(WindowBlindsSettings, TableElementSettings, BlockingCards, CycleSettings)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<WindowBlindsSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override;
};
