#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// A card that the player should see. It lies on the card so that it travels along, and is no part of the rules.
class HintCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    static HintCardEffect& CreateDefault(Card& card);

    bool IsActive() const override { return false; }  // or others would ask whether it lets them have the card
    std::string Describe() const override { return {}; }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    int GetPropellerWeight() const override { return 0; }
    int GoalCount() const override { return 0; }
    bool IsApplicableOnCard(Card&) const override { return false; }
};
