#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// A card that something else on the table hides, which also switches this on and off. Meanwhile nobody can play the card.
class HiddenEffect : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool IsActive() const override { return BaseCardEffect::IsActive() && MyCard->InTable(); }
    bool IsHiding() const override { return IsActive(); }
    std::string Describe() const override { return {}; }
    bool BlockGeneratorCounter() const override { return IsActive(); }
    bool CanBeDeactivatedByPropeller() const override { return !IsActive(); }
    bool IsBlockingCardAction() const override { return !IsDeactivated && MyCard->InTable(); }
};
