#pragma once

#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"

// A generator that throws jelly onto other cards, even covered ones, when its own card is played.
class JellyMakerCardEffect final : public GeneratorCardEffect {
public:
    using GeneratorCardEffect::GeneratorCardEffect;

    bool ShouldTrigger() const override { return false; }
    bool TriggerOnPlay() const override { return true; }
    bool TargetOnlyOpenCards() const override { return false; }

    int GoalCount() const override { return BaseCardEffect::GoalCount(); }
    void OnInitialized() override;
};
