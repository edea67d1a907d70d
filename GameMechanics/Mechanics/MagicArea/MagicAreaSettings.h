#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct MagicAreaSettings final : TableElementSettings {
    MagicAreaSettings() { ElementType = TableElementType::MagicArea; }

    int32_t counter = 0;  // moves until the ranks change again
    RECORD_OF_BASE(MagicAreaSettings, TableElementSettings, counter)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<MagicAreaSettings>(*this); }
    bool StaysForItsCards() const override { return true; }
    std::string Validate(const LevelSettingsInput& level) const override;
};
