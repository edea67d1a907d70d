#pragma once

#include "GameMechanics/Cards/Card.h"

// Fits every card, and every card fits it.
class WildCard final : public Card {
public:
    using Card::Card;

protected:
    std::string DescribeKind() const override { return {}; }
};
