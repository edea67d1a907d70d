#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"

// What is left of one kind of thing.
class BaseLevelGoal {
public:
    explicit BaseLevelGoal(const LevelGoalKind& kind) : Kind(&kind) {}

    const LevelGoalKind* Kind;
    int Amount = 0;

    // More may have come than there was at first: then it is below 0.
    int Completed() const { return _startAmount - Amount; }
    void Sync(const SolitaireEngine& engine);

private:
    int _startAmount = 0;
    bool _hasStarted = false;
};

// Tells players what is left to clear, and afterwards what they have cleared. The end of a level doesn't ask for it. It is
// counted anew after every move, so there is nothing to take back.
class LevelGoalsController final : public LevelRule {
public:
    using LevelRule::LevelRule;

    std::vector<BaseLevelGoal> Goals;  // in the order in which they are shown; a run that nobody sees has none

    void Initialize();
    void Sync();

    std::string Describe() const override { return {}; }
    void OnTableInitialized() override;
};
