#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Mechanics/Bush/BushElement.h"

// Marks a card that lies on a bush. The card is played as usual, and then the bush throws ivy onto other cards (BushCardAction).
class BushCardEffect final : public BaseCardEffect {
public:
    BushCardEffect(CardEffectSettings& settings, Card& card, BushElement& owner) : BaseCardEffect(settings, card), Owner(owner) {}

    BushElement& Owner;

    bool IsActive() const override;
    std::string Describe() const override { return {}; }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void AddAutoActions(BaseUserAction& move, List<BaseUserAction*>& actions) override;
};
