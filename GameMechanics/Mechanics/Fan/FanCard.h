#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A fan. As soon as nothing lies on the fan, it blows the nearest open cards off the table.
class FanCard final : public SelfActingCard {
public:
    using SelfActingCard::SelfActingCard;

protected:
    BaseCardAction& CreateOwnAction() override;
};
