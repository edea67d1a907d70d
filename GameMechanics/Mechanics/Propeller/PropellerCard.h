#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A card from which a copter starts as soon as nothing lies on the card. The copter then takes another card.
class PropellerCard : public SelfActingCard {
public:
    using SelfActingCard::SelfActingCard;

    virtual bool IsZeppelin() const { return false; }
    bool CanBeUsedByAirPlane() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType) const override { return false; }

protected:
    BaseCardAction& CreateOwnAction() override;
};

// A PropellerCard whose copter brings a wildcard in exchange for the card that it takes.
class ZeppelinCard final : public PropellerCard {
public:
    using PropellerCard::PropellerCard;

    bool IsZeppelin() const override { return true; }
};
