#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"

// Lies on a card in a cloud. The cloud deactivates it when it leaves the table.
class SemaphoreCloudHiddenEffect final : public HiddenEffect {
public:
    using HiddenEffect::HiddenEffect;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
