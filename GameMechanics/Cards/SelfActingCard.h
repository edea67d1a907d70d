#pragma once

#include "GameMechanics/Cards/Card.h"

class BaseCardAction;

// A card that nobody plays: it acts as soon as nothing lies on it. One that lies open since the deal waits for the first move,
// or does at once what it does when it is tapped.
class SelfActingCard : public Card {
public:
    using Card::Card;

    bool ActsByItself() const final { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    bool CanBeUsedByPropeller() const override { return false; }

protected:
    virtual BaseCardAction& CreateOwnAction() = 0;
    BaseUserAction* CreateDefaultAction() override;
    std::string DescribeKind() const override { return {}; }
};
