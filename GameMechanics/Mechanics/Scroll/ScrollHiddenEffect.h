#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// Hides a card of a tall level as long as the card lies above the visible part of the table. Boosters can take the card nevertheless.
class ScrollHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
};
