#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"

// A power-up that pulls the tapped card onto the waste pile, whether the card fits or not.
class MagnetPowerUpCard final : public PowerUpDeckCard {
public:
    using PowerUpDeckCard::PowerUpDeckCard;

    RewardType GetMyMappingBaseRewardType() const override { return RewardType::MagnetPowerUp; }

protected:
    PowerUpDeckCardAction& CreateActionFor(Card& tapped) override;
};

class MagnetCardAction final : public PowerUpDeckCardAction {
public:
    using PowerUpDeckCardAction::PowerUpDeckCardAction;

protected:
    void AddFollowUps(SolitaireEngine& engine) override;
};
