#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct BushSettings final : TableElementSettings {
    BushSettings() { ElementType = TableElementType::Bush; }

    int32_t OysterParemeter = 3;  // moves until the ivy grows back after the player has removed it
    bool ExplodeOnEnd = false;    // the bush throws more ivy when its last card is played
    int32_t OysterExplosion = 3;  // how many more cards get ivy then
    RECORD_OF_BASE(BushSettings, TableElementSettings, OysterParemeter, ExplodeOnEnd, OysterExplosion)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<BushSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override;
};
