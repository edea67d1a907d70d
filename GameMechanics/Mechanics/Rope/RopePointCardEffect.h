#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// The effect on a card to which ropes are tied. Blocks the card as long as one of the connected cards can't be played.
class RopePointCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    ::RopePointPosition RopePointPosition() const { return MySettings.RopePointPosition; }

    bool IsBlockingCardAction() const override;
    void ChangeOwner(Card& newOwner) override;
    std::string Describe() const override;
    bool CanBeDeactivatedByPropeller() const override { return false; }
    bool CanBeUsedByAirplane() const override { return true; }
    bool CanBeUsedByBooster(RewardType booster) const override;
    bool CanBeUsedByPowerUp(RewardType) const override { return !IsBlockingCardAction(); }
};
