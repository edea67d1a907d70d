#pragma once

#include "GameMechanics/Cards/Card.h"

// A bundle: opens as soon as nothing lies on it, and its cards go into the stock.
class ExtraCards final : public Card {
public:
    using Card::Card;

    bool ActsByItself() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType) const override { return false; }

protected:
    std::string DescribeKind() const override { return {}; }
    BaseUserAction* CreateDefaultAction() override { return nullptr; }
};
