#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/UndoLog.h"

struct TiedCondition {
    ::CardFilter CardFilter;
    bool IsActive = true;  // false once its seal is broken
};

// Two ropes across a card, held by seals. A seal breaks when a matching card is played from the table. When the last seal has
// broken, the card can be played.
class TiedCardEffect final : public BaseCardEffect {
public:
    TiedCardEffect(CardEffectSettings& settings, Card& card);

    List<TiedCondition, 2> TopConditions, BottomConditions;  // in the order of the level file; the first two are the top ones
    static bool HasActiveConditions(const List<TiedCondition, 2>& conditions);
    bool IsTied() const { return HasActiveConditions(TopConditions) || HasActiveConditions(BottomConditions); }

    bool IsActive() const override;
    std::string Describe() const override;
    int GoalCount() const override;
    bool IsBlockingCardAction() const override { return IsActive() && IsTied(); }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    bool CanBeUsedByAirplane() const override { return IsActive(); }
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) override { UpdateState(owner); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    void UpdateState(BaseUserAction& action);

    UndoLog<TiedCondition*> _broken;
};
