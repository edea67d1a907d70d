#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/UndoLog.h"

// Ivy on a card. To remove the ivy, the player uses up the top card of the waste pile, which must meet the condition of the ivy, if it has
// one. Then the ivy grows back, move by move, and covers the card again.
class OysterCardEffect final : public CoverCardEffect {
public:
    OysterCardEffect(CardEffectSettings& settings, Card& card);

    int CycleCounter() const { return _cycleCounter; }  // moves until the ivy covers the card again
    int InitialCounter() const { return MySettings.Parameter; }
    bool IsPacked() const { return LayerCount > 0; }

    void OnInitialized() override;
    bool IsActive() const override;
    std::string Describe() const override;
    bool CanPlayOnCard(Card& card) override;
    int GoalCount() const override { return BaseCardEffect::GoalCount(); }
    bool CanBeUsedByAirplane() const override { return !IsPacked(); }
    const char* RemoveSfx() const override { return "Level/ivy_hide"; }
    bool ShouldDeactivateOnPlay() const override { return false; }
    void OnPlay() override { LayerCount = 0; }
    void OnUndo() override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    struct State {
        int layers, cycle;
    };
    int _cycleCounter;
    UndoLog<State> _undoLog;
};
