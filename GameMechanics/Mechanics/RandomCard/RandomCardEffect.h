#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// Marks a card that was chosen at random. Players can't see what kind of card it is as long as it is covered.
class RandomCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool IsActive() const override { return BaseCardEffect::IsActive() && !MyCard->IsOpen(); }
    std::string Describe() const override { return {}; }
    int GoalCount() const override { return MyCard->InTable() && !MyCard->IsOpen(); }
    bool BlockGeneratorCounter() const override { return IsActive(); }
    bool CanBeDeactivatedByPropeller() const override { return !IsActive(); }
};
