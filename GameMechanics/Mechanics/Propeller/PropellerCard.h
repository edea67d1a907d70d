#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A card from which a copter starts as soon as nothing lies on it, to take another card.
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

// Its copter brings a wildcard instead of the card that it removes.
class ZeppelinCard final : public PropellerCard {
public:
    using PropellerCard::PropellerCard;

    bool IsZeppelin() const override { return true; }
};
