#pragma once

#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// One line of play of the best-path bot. It begins the level anew and repeats the line's steps: nothing is taken back.
class BestPathBotMiniWorker final : private IActionExecutor {
public:
    static constexpr int32_t NextCard = 0;  // a step that draws; all others are ids of cards
    using Steps = std::vector<int32_t>;

    BestPathBotMiniWorker(int64_t seed, const LevelSettingsInput& level, const BotInput& input);

    void ExecuteAllActions(const Steps& steps);
    // What can be done then: every card that can be played, or else a draw.
    Steps AvailableActions();

    bool IsFinished() const { return _solitaireEngine.GetEndResult().LevelCurrentState == LevelCurrentState::Won; }
    int GetSimulationValue() const;  // smaller is better
    const BotRunStatistics& Stats() const { return _currentRunStats; }

private:
    void ExecuteUserAction(BaseUserAction& action) override;
    void AddStockCard();

    LevelSurroundings _surroundings;
    LevelConfig _config;
    SolitaireEngine _solitaireEngine;
    LogicRun _run;
    BotRunStatistics _currentRunStats;
};
