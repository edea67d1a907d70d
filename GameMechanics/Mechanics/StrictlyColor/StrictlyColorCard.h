#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// Plays only with cards of its own colour, and with those that have none.
class StrictlyColorCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;

protected:
    bool AreRanksCompatible(CardRankInfo own, CardRankInfo others, const CardWithRank& other) const override;
};
