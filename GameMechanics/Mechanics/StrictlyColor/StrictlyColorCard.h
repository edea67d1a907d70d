#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// A card that can only be played with cards of its own colour, or with suitless ones.
class StrictlyColorCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

protected:
    bool AreRanksCompatible(CardRankInfo own, CardRankInfo others, const CardWithRank& other) const override;
};
