#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/UserActions/DeliveryAction.h"

// A fruit on a card. It flies into a juicer when the card leaves the table.
class JuiceIngredientCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    std::string Describe() const override { return std::string(NameOf(MySettings.JuiceIngredientType)); }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};

class JuiceIngredientEffectAction final : public DeliveryAction {
public:
    using DeliveryAction::DeliveryAction;
    bool ShouldAcquireUndoMutex() const override { return true; }

protected:
    float SecondsUntilGone() const override { return 1; }
};
