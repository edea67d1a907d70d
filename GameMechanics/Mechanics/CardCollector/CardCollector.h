#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/UndoLog.h"

// A card of the table that takes cards of one colour or suit from the waste pile. When it has enough of them, or when nothing else has to
// be played, it leaves the table and releases new cards.
class CardCollector final : public Card {
public:
    using Card::Card;

    int HitCount = 0;  // cards taken so far

    const CardCollectorSettings& Settings() const { return SettingsInfo.CardCollectorSettings.value(); }
    CardFilter HitCondition() const { return _hitCondition.value_or(Settings().hitCondition.value_or(CardFilter())); }
    CardSettingsInfo ToCardSettingsInfo() const;  // settings of a card that it releases
    bool ShouldSpawnCards() const { return HitCount >= Settings().hitCount; }
    void OnHit(const BaseUserAction& action) {
        _hits.SaveOldValue(action, HitCount);
        ++HitCount;
    }
    void OnUndo(const BaseUndoAction& undo) { _hits.Restore(undo, HitCount); }

    static std::string Validate(const LevelSettingsInput& level, const CardSettingsInfo& owner);

    void OnInitialized() override;
    void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    bool IgnoreForWinCondition() const override { return true; }
    bool IsRequiredForWin() const override { return false; }
    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByAirPlane() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType) const override { return false; }

protected:
    std::string DescribeKind() const override;
    bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) override;
    BaseUserAction* CreateDefaultAction() override;

private:
    std::optional<CardFilter> _hitCondition;  // set if it was chosen at random when the level started
    UndoLog<int> _hits;
};
