#pragma once

#include "GameMechanics/Cards/Card.h"

// Fits every card, and every card fits it.
class WildCard final : public Card {
public:
    using Card::Card;

    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType powerUp) const override;

protected:
    std::string DescribeKind() const override { return {}; }
};
