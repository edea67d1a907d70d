#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// Hides a card of a tall level as long as it lies above the visible part of the table. Boosters can take it all the same.
class ScrollHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
};
