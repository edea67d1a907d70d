#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/Data/TableElementSettings.h"

struct CarpetCondition {
    ::CardFilter CardFilter;
    List<int32_t> BlockedBy;  // ids of the cards that stay covered until the condition is met
    bool Active = true;       // false once a card has met the condition
    RECORD(CarpetCondition, CardFilter, BlockedBy, Active)
};

// A card under the carpet has the carpet's id in BlockedBy once for each condition that must be met before the card is free.
struct RedCarpetSettings final : TableElementSettings {
    RedCarpetSettings() { ElementType = TableElementType::RedCarpet; }

    std::vector<CarpetCondition> Conditions;  // in the order in which they must be met
    Vector3 scale{1, 1, 1};
    int32_t leftPadding = 0, rightPadding = 0;
    float conditionSpacing = 0;  // between the tiles that show the conditions
    RECORD_OF_BASE(RedCarpetSettings, TableElementSettings, Conditions, scale, leftPadding, rightPadding, conditionSpacing)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<RedCarpetSettings>(*this); }
    bool BlocksSeveralTimes() const override { return true; }
    std::string Validate(const LevelSettingsInput& level) const override;

    // WidthOf() returns the width of the carpet with this number of conditions left, before it is scaled. The carpet
    // rolls up from its left end.
    static constexpr float TileWidth = 58, Height = 100;
    float WidthOf(size_t conditions) const;
    RotatedRect AreaOf(size_t conditions) const;  // the part of the table on which the carpet lies with this number of conditions left
    void MoveTo(const Place& place) override;
    // Also calculates the carpet's size, and which cards stay covered until each condition is met.
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override;
};
