#pragma once

#include "GameMechanics/Cards/Card.h"

// A card that can be played onto every card, and onto which every card can be played.
class WildCard final : public Card {
public:
    using Card::Card;

    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType powerUp) const override;

protected:
    std::string DescribeKind() const override { return {}; }
};
