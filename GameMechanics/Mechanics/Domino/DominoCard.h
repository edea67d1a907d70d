#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// A card with two ranks. It takes the second rank from the deck when the level starts. If the card comes from the
// stock, it has only one rank.
class DominoCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

    CardRankInfo OtherRank = CardRankInfo::None();

    void OnInitialized() override;
    FullCardRankInfo GetFullCardRankInfo() const override { return {RankInfo, OtherRank}; }
    bool IsMatching(const CardFilter& filter) const override;
    std::optional<CardColor> GetCardColor() const override;
};
