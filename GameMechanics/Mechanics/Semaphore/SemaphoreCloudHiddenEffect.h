#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// On a card in a cloud, which switches it off when it clears.
class SemaphoreCloudHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
