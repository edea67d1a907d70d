#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// Hides a card, so that the player can't play it. A cloud over the card, or the ScrollLevelEffect of a tall table, switches the effect on
// and off. The derived class HiddenByElementEffect asks its table element instead.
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
