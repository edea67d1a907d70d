#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardSettingsInfo.h"

// Deals more cards onto the table when its card is played. The places and ranks of the new cards are chosen when the level starts.
class CardDealerEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    std::vector<CardSettingsInfo> CardSettingsSpawns;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

    void OnInitialized() override;
    bool CanBeDeactivatedByPropeller() const override { return IsActive(); }
    std::string Describe() const override { return {}; }
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
};
