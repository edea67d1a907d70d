#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// The effect on a card in a cloud. When the cloud leaves the table, it deactivates the effect.
class SemaphoreCloudHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
