#pragma once

#include "GameMechanics/Cards/SelfActingCard.h"

// A fan. It blows the nearest open cards off the table as soon as nothing lies on it.
class FanCard final : public SelfActingCard {
public:
    using SelfActingCard::SelfActingCard;

protected:
    BaseCardAction& CreateOwnAction() override;
};
