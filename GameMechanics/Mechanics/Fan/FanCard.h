#pragma once

#include "GameMechanics/Cards/Card.h"

// Blows the nearest open cards off the table as soon as nothing lies on it.
class FanCard final : public Card {
public:
    using Card::Card;

    bool ActsByItself() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    bool CanBeUsedByPropeller() const override { return false; }

protected:
    std::string DescribeKind() const override { return {}; }
};
