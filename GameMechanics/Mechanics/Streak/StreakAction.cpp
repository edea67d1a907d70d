#include "GameMechanics/Mechanics/Streak/StreakAction.h"

#include "GameMechanics/SolitaireEngine.h"

void StreakAction::ExecuteLogic(SolitaireEngine&) {
    Before = Streak.CurrentSnapshot;
    if (_change.step == StreakController::Step::Reset)
        return Streak.ResetCurrentStreak();
    Streak.OnSuccessPlay(_change.color);
    if (Streak.SlotsTillComplete() > 0)
        return;
    OldMultiplier = Streak.CalculateCurrentMultiplier();
    Reward = Streak.ClaimStreak();
}

StreakSnapshot StreakAction::Full() const {
    auto full = Before;
    full.Colors.push_back(_change.color);
    return full;
}

bool StreakAction::ShouldAcquireStockMutex() const {
    if (IsStarted || _change.step != StreakController::Step::Fill || Streak.SlotsTillComplete() > 1)
        return false;
    auto type = Streak.Reward().RewardType;
    return type == StreakRewardType::Wildcard || type == StreakRewardType::Random || type == StreakRewardType::DoubleJoker;
}

BaseUndoAction* StreakAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<StreakUndoAction>(*this); }

void StreakUndoAction::ExecuteLogic(SolitaireEngine&) { Step.Streak.OnUndo(Step.Before, Step.Reward); }
