#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"

// Jelly on a card. The top card of the waste pile removes the jelly if the top card has the right colour, whatever its rank.
class JellyCardEffect final : public CoverCardEffect {
public:
    using CoverCardEffect::CoverCardEffect;

    void OnInitialized() override;
    bool CanPlayOnCard(Card& card) override;
    bool BlockGeneratorCounter() const override { return IsActive(); }
    bool CanBeUsedByAirplane() const override { return !IsActive(); }
    const char* RemoveSfx() const override { return "Level/jelly"; }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
