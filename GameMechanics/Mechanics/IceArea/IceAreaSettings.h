#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct IceAreaSettings final : TableElementSettings {
    IceAreaSettings() { ElementType = TableElementType::IceArea; }

    int32_t LayerCount = 3;
    RECORD_OF_BASE(IceAreaSettings, TableElementSettings, LayerCount)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<IceAreaSettings>(*this); }
    bool StaysForItsCards() const override { return true; }
    std::string Validate(const LevelSettingsInput& level) const override;
};
