#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// Has a second rank of its own, taken out of the deck when the level begins. One from the stock has none.
class DominoCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

    CardRankInfo OtherRank = CardRankInfo::None();

    void OnInitialized() override;
    FullCardRankInfo GetFullCardRankInfo() const override { return {RankInfo, OtherRank}; }
    bool IsMatching(const CardFilter& filter) const override;
    std::optional<CardColor> GetCardColor() const override;
};
