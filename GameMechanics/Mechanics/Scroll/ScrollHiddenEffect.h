#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// Hides a card of a tall level as long as it lies above what is seen of the table. Boosters reach it all the same.
class ScrollHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
};
