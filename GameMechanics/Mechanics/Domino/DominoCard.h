#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// A card with a second rank of its own, which it takes from the deck when the level starts. If it comes from the stock, it has only one.
class DominoCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

    CardRankInfo OtherRank = CardRankInfo::None();

    void OnInitialized() override;
    FullCardRankInfo GetFullCardRankInfo() const override { return {RankInfo, OtherRank}; }
    bool IsMatching(const CardFilter& filter) const override;
    std::optional<CardColor> GetCardColor() const override;
};
