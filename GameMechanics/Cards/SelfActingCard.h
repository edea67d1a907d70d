#pragma once

#include "GameMechanics/Cards/Card.h"

class BaseCardAction;

// A card that nobody plays: it acts as soon as nothing lies on it. Only an effect on it can be tapped.
class SelfActingCard : public Card {
public:
    using Card::Card;

    bool ActsByItself() const final { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    bool CanBeUsedByPropeller() const override { return false; }

protected:
    virtual BaseCardAction& CreateOwnAction() = 0;
    std::string DescribeKind() const override { return {}; }
};
