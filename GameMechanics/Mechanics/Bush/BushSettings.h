#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct BushSettings final : TableElementSettings {
    BushSettings() { ElementType = TableElementType::Bush; }

    int32_t OysterParemeter = 3;  // moves until its ivy has grown back
    bool ExplodeOnEnd = false;    // throws more ivy with its last card
    int32_t OysterExplosion = 3;  // how much more
    RECORD_OF_BASE(BushSettings, TableElementSettings, OysterParemeter, ExplodeOnEnd, OysterExplosion)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<BushSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override;
};
