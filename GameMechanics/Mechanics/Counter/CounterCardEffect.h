#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/UndoLog.h"

// Raises or lowers the card's rank with every move, if the card was open before the move and still is.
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
    UndoLog<CardRankInfo> _undoLog;
};
