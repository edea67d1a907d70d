#include "GameMechanics/Mechanics/Streak/StreakAction.h"

#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"

void StreakAction::ExecuteLogic(SolitaireEngine& engine) {
    Before = Streak.CurrentSnapshot;
    if (_change.step == StreakController::Step::Reset) {
        Streak.ResetCurrentStreak();
        return;
    }

    Streak.OnSuccessPlay(_change.color);
    if (Streak.SlotsTillComplete() > 0)
        return;
    OldMultiplier = Streak.CalculateCurrentMultiplier();
    Reward = Streak.ClaimStreak();
    Count(engine, 1);
}

// The statistics count only streaks of played cards as completed. For streaks of draws, they count only the cards of the reward.
void StreakAction::Count(SolitaireEngine& engine, int32_t change) const {
    auto& statistics = engine.Rule<LevelStatsController>();
    if (&Streak == &engine.Rule<StreakController>())
        statistics.StreakCompleted(change);

    for (auto* card : Reward->Cards)
        statistics.OnStreakCardsAdded(change, card->CardType());
    for (auto* rule : engine.Rules())
        if (auto* listener = dynamic_cast<IStreakListener*>(rule))
            listener->OnStreakReward(*Reward, change);
}

void StreakAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    BaseUserAction::FindAutoCompletedActions(engine);
    if (!Reward || Reward->type != StreakRewardType::Propeller)
        return;

    bool isSuper = engine.LevelConfig().LevelLiveEvents.EnabledSuperCopter;
    bool isMainStreak = &Streak == &engine.Rule<StreakController>();
    auto skin = isSuper && isMainStreak ? PropellerSkin::SuperCopter : PropellerSkin::Balloon;
    for (int i = 0; i < Reward->amount; ++i) {
        PropellerAction::Order order{.Index = i, .IsSuperCopter = isSuper, .PropellerSkin = skin, .Streak = &Streak};
        AddAutoCompleteAction(engine.Make<PropellerAction>(order));
    }
}

StreakSnapshot StreakAction::GetFullSnapshot() const {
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

void StreakUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    Step.Streak.OnUndo(Step.Before, Step.Reward);
    if (Step.Reward)
        Step.Count(engine, -1);
}
