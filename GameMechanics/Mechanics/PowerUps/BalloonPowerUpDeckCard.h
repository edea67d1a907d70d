#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"

// Sends a copter for the card, which then lies in the stock.
class BalloonPowerUpDeckCard : public PowerUpDeckCard {
public:
    using PowerUpDeckCard::PowerUpDeckCard;

    virtual bool IsSuperCopter() const { return false; }
    RewardType GetMyMappingBaseRewardType() const override { return RewardType::BalloonPowerUp; }

protected:
    PowerUpDeckCardAction& TakeCard(Card& tapped) override;
};

// Its copter brings a wildcard to the waste, in the place of the card.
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
          _isSuperCopter(deckCard.IsSuperCopter()) {}

    float SecondsWith(const Card& card) const override { return &card == &BaseCard ? 1 : 0; }

protected:
    void AddFollowUps(SolitaireEngine& engine) override;

private:
    const bool _isSuperCopter;
};
