#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// A card that has a rank, but counts as both colours.
class SuitlessCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

    bool IsMatching(const CardFilter& filter) const override { return filter.IsColorFilter() || CardWithRank::IsMatching(filter); }
    std::optional<CardColor> GetCardColor() const override { return CardColor::Mixed; }
};
