#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// Marks a card that is a surprise as long as it lies face down.
class RandomCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool IsActive() const override { return BaseCardEffect::IsActive() && !MyCard->IsOpen(); }
    std::string Describe() const override { return {}; }
    int GoalCount() const override { return MyCard->InTable() && !MyCard->IsOpen(); }
    bool BlockGeneratorCounter() const override { return IsActive(); }
    bool CanBeDeactivatedByPropeller() const override { return !IsActive(); }
};
