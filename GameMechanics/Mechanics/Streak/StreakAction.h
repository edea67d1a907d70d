#pragma once

#include "GameMechanics/Mechanics/Streak/StreakController.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// A move has filled a slot of a streak, or emptied it. The last slot brings the reward.
class StreakAction final : public BaseUserAction {
public:
    StreakAction(StreakController& streak, StreakController::Change change) : Streak(streak), _change(change) {}

    StreakController& Streak;
    StreakSnapshot Before;
    int OldMultiplier = 1;  // of the streak that is full now
    std::optional<StreakRewardAssigned> Reward;

    bool WasCompleted() const { return Reward.has_value(); }
    StreakSnapshot Full() const;  // what it looked like for a moment
    bool HasUndo() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool IsToldToViews() const override { return WasCompleted(); }
    // A reward that comes next: the stock must not be tapped before it lies there.
    bool ShouldAcquireStockMutex() const override;
    void Count(SolitaireEngine& engine, int32_t change) const;  // for statistics and listeners: -1 takes it back

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    const StreakController::Change _change;
};

class StreakUndoAction final : public BaseUndoAction {
public:
    explicit StreakUndoAction(StreakAction& action) : Step(action) {}

    StreakAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
