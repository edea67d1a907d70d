#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// When the player plays its card, two cards whose ranks add up to the card's own lie at both sides of where it lay.
class SplitCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    static Vector2 DistanceOf(const CardEffectSettings& settings);  // from the card to the first half; the other one lies opposite

    bool IsActive() const override;
    bool IsApplicableOnCard(Card& card) const override;
    std::string Describe() const override { return {}; }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    bool CanBeUsedByAirplane() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override;
    bool CanBeUsedByPowerUp(RewardType) const override;
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
