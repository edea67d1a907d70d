#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/UndoLog.h"

#include <array>

// Counts down with the player's moves. At 0 its card explodes: three new cards replace it.
class BombCardEffect final : public BaseCardEffect {
public:
    BombCardEffect(CardEffectSettings& settings, Card& card) : BaseCardEffect(settings, card), _amount(settings.Parameter) {}

    int Amount() const { return _amount; }
    std::array<CardSettingsInfo, 3> CardsForSpawn;  // chosen when the level starts

    void OnInitialized() override;
    bool IsActive() const override;
    std::string Describe() const override;
    int GoalCount() const override;
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override { _undoLog.Restore(undo, _amount); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    CardSettingsInfo CreateSpawnCardSettingsInfo() const;

    int _amount;
    UndoLog<int> _undoLog;
};
