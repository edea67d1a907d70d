#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// When the player plays the card, two new cards appear, one on each side of its old place. The sum of their ranks is the rank of the card.
class SplitCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    // Returns the vector from the card to the first of the two new cards. The second one lies on the opposite side.
    static Vector2 OffsetOfFirstHalf(const CardEffectSettings& settings);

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
