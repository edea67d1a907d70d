#include "GameMechanics/Mechanics/Streak/StreakAction.h"

#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"

// Fills a slot of the streak, or empties all slots. Filling the last slot brings the reward.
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
    CountReward(engine, /*change=*/1);
}

// Tells the statistics and the events what a full streak has brought, for example the event that counts cookies. `change` is 1, or -1 if an
// undo takes the reward back. The statistics count only streaks of played cards as completed, not those of drawn cards.
void StreakAction::CountReward(SolitaireEngine& engine, int32_t change) const {
    auto& statistics = engine.Rule<LevelStatsController>();
    if (&Streak == &engine.Rule<StreakController>())
        statistics.StreakCompleted(change);

    for (auto* card : Reward->Cards)
        statistics.OnStreakCardsAdded(change, card->CardType());
    for (auto* rule : engine.Rules())
        if (auto* listener = dynamic_cast<IStreakListener*>(rule))
            listener->OnStreakReward(*Reward, change);
}

// If the reward of the full streak is copters, sends them one after the other.
void StreakAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    BaseUserAction::FindAutoCompletedActions(engine);
    if (!Reward || Reward->type != StreakRewardType::Propeller)
        return;

    // While the player has the Golden Zeppelin, all copters bring wildcards. But only those of the main streak, for played cards, look
    // different.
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

// Before this move runs, returns whether it will fill the last slot and bring cards onto the stock. Then the player must not draw a card
// until they are there.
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
        Step.CountReward(engine, /*change=*/-1);
}
