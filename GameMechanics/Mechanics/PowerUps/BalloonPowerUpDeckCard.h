#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"

// A power-up that sends a copter to the tapped card. The copter brings this card into the stock.
class BalloonPowerUpDeckCard : public PowerUpDeckCard {
public:
    using PowerUpDeckCard::PowerUpDeckCard;

    virtual bool IsSuperCopter() const { return false; }
    RewardType GetMyMappingBaseRewardType() const override { return RewardType::BalloonPowerUp; }

protected:
    PowerUpDeckCardAction& CreateActionFor(Card& tapped) override;
};

// A power-up whose copter removes the tapped card and brings a wildcard to the waste pile instead.
class ZeppelinPowerUpDeckCard final : public BalloonPowerUpDeckCard {
public:
    using BalloonPowerUpDeckCard::BalloonPowerUpDeckCard;

    bool IsSuperCopter() const override { return true; }
    RewardType GetMyMappingBaseRewardType() const override { return RewardType::ZeppelinPowerUp; }
};

class BalloonPowerUpAction final : public PowerUpDeckCardAction {
public:
    BalloonPowerUpAction(BalloonPowerUpDeckCard& deckCard, Card& targetCard)
        : PowerUpDeckCardAction(deckCard, targetCard),
          _isZeppelin(deckCard.IsSuperCopter()) {}

    float SecondsCardStaysVisible(const Card& card) const override { return &card == &BaseCard ? 1 : 0; }

protected:
    void AddFollowUps(SolitaireEngine& engine) override;

private:
    const bool _isZeppelin;
};
