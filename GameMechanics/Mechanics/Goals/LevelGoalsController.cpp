#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"

LEVEL_RULE(LevelGoalsController, LevelRulePlace::Goals)

// Stores the first count as the start amount. For a kind with its own count function, stores the first count above 0.
void BaseLevelGoal::Sync(const SolitaireEngine& engine) {
    Amount = Kind->Count(engine);
    if (!_hasStarted && (Amount > 0 || !Kind->count)) {
        _startAmount = Amount;
        _hasStarted = true;
    }
}

void LevelGoalsController::OnTableInitialized() {
    if (!Engine.OnlyLogic)
        Initialize();
}

// In a bonus level, the only goal is to earn coins. In other levels, the goals are the things that the player has to clear away.
void LevelGoalsController::Initialize() {
    auto& level = Engine.LevelConfig();
    if (level.LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus) {
        Goals.emplace_back(LevelGoalKind::Of(LevelGoalsType::Bonus));
    } else {
        for (auto* kind : LevelGoalKind::FindAllLevelGoals(level.LevelSettings))
            Goals.emplace_back(*kind);
    }
    Sync();  // counts what there is to do for each goal
}

void LevelGoalsController::Sync() {
    for (auto& goal : Goals)
        goal.Sync(Engine);
}
