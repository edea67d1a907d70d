#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// A card that shows its rank and the next lower rank, and can be played as either of the two.
class DoubleCard final : public CardWithRank {
public:
    DoubleCard(SolitaireEngine& engine, CardSettingsInfo& settings);

    CardRankInfo OtherRank = CardRankInfo::None();

    void SetRank(CardRankInfo rank) override;
    FullCardRankInfo GetFullCardRankInfo() const override { return {RankInfo, OtherRank}; }
    bool IsMatching(const CardFilter& filter) const override;
};
