#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/UndoLog.h"

// A generator on a card. It counts the player's moves while its card is open. When the count is 0, it throws ice
// onto other cards, only once.
class GeneratorCardEffect : public BaseCardEffect {
public:
    GeneratorCardEffect(CardEffectSettings& settings, Card& card);
    static BaseCardEffect* Create(CardEffectSettings& settings, Card& card);  // creates a JellyMakerCardEffect if other cards get jelly

    int Amount;                          // moves until the generator throws
    CardEffectSettings FactorySettings;  // settings of the effect that other cards get

    const GeneratorSettings& SettingsInfo() const { return *MySettings.GeneratorSettings; }
    virtual bool ShouldTrigger() const { return Amount == 0; }
    virtual bool TriggerOnPlay() const { return false; }
    virtual bool TargetOnlyOpenCards() const { return true; }

    std::string Describe() const override;
    int GoalCount() const override { return Amount <= 0 ? 0 : BaseCardEffect::GoalCount(); }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    void OnPlay(BaseUserAction& owner) {
        _undoLog.SaveOldValue(owner, Amount);
        --Amount;
    }
    void OnUndo(BaseUndoAction& undo) { _undoLog.Restore(undo, Amount); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    UndoLog<int> _undoLog;
};
