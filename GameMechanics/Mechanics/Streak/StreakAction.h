#pragma once

#include "GameMechanics/Mechanics/Streak/StreakController.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Fills a slot of a streak after a move, or empties the streak. Filling the last slot brings the reward.
class StreakAction final : public BaseUserAction {
public:
    StreakAction(StreakController& streak, StreakController::Change change) : Streak(streak), _change(change) {}

    StreakController& Streak;
    StreakSnapshot Before;
    int OldMultiplier = 1;  // multiplier of the reward, if this move has filled the streak
    std::optional<StreakRewardAssigned> Reward;

    bool WasCompleted() const { return Reward.has_value(); }
    StreakSnapshot GetFullSnapshot() const;  // the streak as it was when its last slot was filled
    bool HasUndo() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool NotifiesViews() const override { return WasCompleted(); }
    // Locks the stock if the reward will be put there next: the player must not draw before that.
    bool ShouldAcquireStockMutex() const override;
    void CountReward(SolitaireEngine& engine, int32_t change) const;  // change is 1, or -1 for an undo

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
