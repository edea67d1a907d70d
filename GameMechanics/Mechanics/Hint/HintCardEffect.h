#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Marks a card to which the player's attention is drawn. It is an effect so that it moves along with the
// card, but it isn't part of the rules.
class HintCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    static HintCardEffect& CreateDefault(Card& card);

    bool IsActive() const override { return false; }  // if it were active, copters and boosters would ask it for permission
    std::string Describe() const override { return {}; }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    int GetPropellerWeight() const override { return 0; }
    int GoalCount() const override { return 0; }
    bool IsApplicableOnCard(Card&) const override { return false; }
};
