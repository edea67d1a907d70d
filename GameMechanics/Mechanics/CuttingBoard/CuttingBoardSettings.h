#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct CuttingBoardSettings final : TableElementSettings {
    CuttingBoardSettings() { ElementType = TableElementType::CuttingBoard; }

    int32_t ShuffleCounter = 0;  // moves between two shuffles
    RECORD_OF_BASE(CuttingBoardSettings, TableElementSettings, ShuffleCounter)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<CuttingBoardSettings>(*this); }
    bool RestacksCards() const override { return true; }
    bool StaysForItsCards() const override { return true; }
    std::string Validate(const LevelSettingsInput& level) const override;
};
