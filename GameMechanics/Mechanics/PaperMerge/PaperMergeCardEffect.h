#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Half a parcel. A tap brings its card together with another half: both papers go, and the tapped card lies in a crate. A
// half that has no other one on the table means nothing any more, and its card is played like any other.
class PaperMergeCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool IsActive() const override { return IsThere() && BaseCardEffect::IsActive() && HasOther(); }
    bool OverrideBaseAction() const override { return IsActive(); }
    BaseUserAction* CreateOverrideBaseAction() override;
    std::string Describe() const override { return {}; }
    // No copter fetches a crate that was made of two halves either.
    bool CanBeDeactivatedByPropeller() const override { return IsThere() && !HasOther(); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    bool IsThere() const;
    bool HasOther() const;
};
