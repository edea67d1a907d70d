#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

struct MailBoxSettings final : TableElementSettings {
    MailBoxSettings() { ElementType = TableElementType::Mailbox; }

    int32_t Amount = 0;  // letters that the mailbox tries to place
    MailBoxIngredientType Ingredient = MailBoxIngredientType::Mail;
    RandomCardFilterType CardFilterType = RandomCardFilterType::RandomColor;  // whether the seals ask for a colour or a suit
    RECORD_OF_BASE(MailBoxSettings, TableElementSettings, Amount, Ingredient, CardFilterType)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<MailBoxSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    bool CollectsItems() const override { return true; }
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override { CoverWhatItOverlaps(cards, cardsBelow); }
};
