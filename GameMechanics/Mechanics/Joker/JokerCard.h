#pragma once

#include "GameMechanics/Cards/Card.h"

// A joker that can be played with all cards that meet its condition: a colour, a suit or a rank.
class JokerCard final : public Card, public IFilterable {
public:
    using Card::Card;

    CardFilter JokerFilter() const { return SettingsInfo.GetJokerFilter(); }

    void OnInitialized() override;
    IFilterable* AsFilterable() override { return this; }
    bool IsMatching(const CardFilter& filter) const override { return JokerFilter().IsMatching(filter); }
    std::optional<CardColor> GetCardColor() const override;

    bool CanBeUsedByBooster(RewardType booster) const override;
    bool CanBeUsedByPowerUp(RewardType) const override { return true; }

protected:
    std::string DescribeKind() const override;
    bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) override;
};
