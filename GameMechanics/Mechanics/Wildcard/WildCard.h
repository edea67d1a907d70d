#pragma once

#include "GameMechanics/Cards/Card.h"

// Can be played onto every card, and every card can be played onto it.
class WildCard final : public Card {
public:
    using Card::Card;

    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType powerUp) const override;

protected:
    std::string DescribeKind() const override { return {}; }
};
