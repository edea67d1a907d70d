#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Hides the rank of its card. Instead of the rank, the colour decides whether the card can be played.
class ScarfCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool OverrideBaseAction() const override;
    int OverrideActionPriority() const override { return 10; }  // effects that lie over the scarf come first
    BaseUserAction* CreateOverrideBaseAction() override;
    bool CanPlayOnCard(Card& card) override;
    void OnInitialized() override;
    std::string Describe() const override { return {}; }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    bool CanBeUsedByBooster(RewardType booster) const override;
    bool CanBeUsedByPowerUp(RewardType) const override { return true; }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
