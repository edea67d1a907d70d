#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"

// One goal of a run: how many things of a kind are left.
class BaseLevelGoal {
public:
    explicit BaseLevelGoal(const LevelGoalKind& kind) : Kind(&kind) {}

    const LevelGoalKind* Kind;
    int Amount = 0;

    // Returns a negative number if there are more things to clear away now than at the start.
    int Completed() const { return _startAmount - Amount; }
    void Sync(const SolitaireEngine& engine);

private:
    int _startAmount = 0;
    bool _hasStarted = false;
};

// Counts what the player still has to clear away, and in the end what was cleared away. These numbers are only shown; they don't decide
// whether a level is won. Everything is counted anew after each move, so there is nothing to undo.
class LevelGoalsController final : public LevelRule {
public:
    using LevelRule::LevelRule;

    std::vector<BaseLevelGoal> Goals;  // in the order in which they are shown; empty if no screen shows the run

    void Initialize();
    void Sync();

    std::string Describe() const override { return {}; }
    void OnTableInitialized() override;
};
