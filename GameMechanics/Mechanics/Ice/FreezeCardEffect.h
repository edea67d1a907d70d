#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"

// Ice on a card. The top card of the waste pile removes a layer of the ice if the covered card could be played onto the top card.
class FreezeCardEffect final : public CoverCardEffect {
public:
    using CoverCardEffect::CoverCardEffect;

    bool CanPlayOnCard(Card& card) override;
    int GetPropellerWeight() const override { return CoverCardEffect::GetPropellerWeight() * (MySettings.Parameter == 2 ? 2 : 1); }
    bool CanBeUsedByAirplane() const override { return !IsActive(); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
