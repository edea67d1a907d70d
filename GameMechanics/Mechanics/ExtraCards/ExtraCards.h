#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A bundle of extra cards. It opens as soon as nothing lies on it, and its cards go into the stock.
class ExtraCards final : public SelfActingCard {
public:
    using SelfActingCard::SelfActingCard;

    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType) const override { return false; }

protected:
    BaseCardAction& CreateOwnAction() override;
    BaseUserAction* CreateDefaultAction() override { return CanPlay() ? SelfActingCard::CreateDefaultAction() : nullptr; }
};
