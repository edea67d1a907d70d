#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A landing place: its copter takes off as soon as nothing lies on it, and fetches another card.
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

// Its copter carries off a wildcard in the place of the card.
class ZeppelinCard final : public PropellerCard {
public:
    using PropellerCard::PropellerCard;

    bool IsZeppelin() const override { return true; }
};
