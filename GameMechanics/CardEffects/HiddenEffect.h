#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// Hides a card while something lies over it, for example a cloud, so that the player can't play the card. The cloud
// switches the effect on and off.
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
