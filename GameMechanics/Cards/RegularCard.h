#pragma once

#include "GameMechanics/Cards/CardWithRank.h"

// An ordinary playing card.
class RegularCard final : public CardWithRank {
public:
    using CardWithRank::CardWithRank;
};
