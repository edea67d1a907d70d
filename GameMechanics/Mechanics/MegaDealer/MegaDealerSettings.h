#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

struct MegaDealerSettings final : TableElementSettings {
    MegaDealerSettings() { ElementType = TableElementType::MegaDealer; }

    CardType SpawnCardType = CardType::Regular;
    int32_t Turns = 2;  // moves before the first deal
    int32_t NumCards = 1;
    std::vector<SpawnRect> spawnRects;
    RECORD_OF_BASE(MegaDealerSettings, TableElementSettings, SpawnCardType, Turns, NumCards, spawnRects)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<MegaDealerSettings>(*this); }
    bool StaysForItsCards() const override { return true; }
    std::string Validate(const LevelSettingsInput& level) const override;
};
