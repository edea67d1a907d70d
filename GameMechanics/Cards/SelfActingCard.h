#pragma once

#include "GameMechanics/Cards/Card.h"

class BaseCardAction;

// A card that the player needn't play: it acts by itself as soon as nothing lies on it. If it lies open from the start, it acts after the
// first move, or at once when the player taps it.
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
