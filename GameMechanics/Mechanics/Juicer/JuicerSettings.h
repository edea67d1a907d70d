#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

struct JuicerSettings final : TableElementSettings {
    JuicerSettings() { ElementType = TableElementType::Juicer; }

    int32_t Amount = 0;  // fruits that the juicer needs; if isRandom, fruits that it tries to place
    JuiceIngredientType IngredientType = JuiceIngredientType::Banana;
    bool isRandom = false;  // true: the juicer puts its fruit onto cards itself; false: the level file does
    RECORD_OF_BASE(JuicerSettings, TableElementSettings, Amount, IngredientType, isRandom)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<JuicerSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    bool CollectsItems() const override { return true; }
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override { CoverWhatItOverlaps(cards, cardsBelow); }
};
