#pragma once

#include "GameMechanics/Cards/Card.h"

// A joker that can be played with every card that has a colour.
class DoubleJoker final : public Card, public IFilterable {
public:
    using Card::Card;

    IFilterable* AsFilterable() override { return this; }
    bool IsMatching(const CardFilter& filter) const override;
    std::optional<CardColor> GetCardColor() const override { return CardColor::Mixed; }

    bool CanBeUsedByBooster(RewardType booster) const override;
    bool CanBeUsedByPowerUp(RewardType) const override { return true; }

protected:
    std::string DescribeKind() const override { return {}; }
    bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) override;
};
