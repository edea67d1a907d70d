#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/UndoLog.h"

// The card's rank climbs or falls with every move that begins and ends with its face up.
class CounterCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    void OnInitialized() override;
    bool IsActive() const override;
    std::string Describe() const override;
    bool IsApplicableOnCard(Card& card) const override;
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void PrepareForUserAction(BaseUserAction& action) override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    bool _wasOpen = false;
    UndoLog<CardRankInfo> _before;
};
