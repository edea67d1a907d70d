#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Half a parcel on a card. A tap merges it with another half: both halves disappear, and the tapped card gets a box. If there is no other
// half on the table, the card is played like any other.
class PaperMergeCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    bool IsActive() const override { return IsPresent() && BaseCardEffect::IsActive() && HasOtherHalf(); }
    bool OverrideBaseAction() const override { return IsActive(); }
    BaseUserAction* CreateOverrideBaseAction() override;
    std::string Describe() const override { return {}; }
    // False after the merge, too: copters don't take a card in such a box.
    bool CanBeDeactivatedByPropeller() const override { return IsPresent() && !HasOtherHalf(); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    bool IsPresent() const;
    bool HasOtherHalf() const;
};
