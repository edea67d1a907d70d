#pragma once

#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Plays one line (a sequence of moves) of BestPathBot. Starts the level anew and repeats the steps of the line, so it
// never has to undo a move.
class BestPathBotMiniWorker final : private IActionExecutor {
public:
    static constexpr int32_t NextCard = 0;  // a step that draws a card; all other steps are card ids
    using Steps = std::vector<int32_t>;

    BestPathBotMiniWorker(int64_t seed, const LevelSettingsInput& level, const BotInput& input);

    void ExecuteAllActions(const Steps& steps);
    // Returns the possible next steps: all cards that can be played, or a draw if there are none.
    Steps AvailableActions();

    bool IsFinished() const { return _solitaireEngine.GetEndResult().LevelCurrentState == LevelCurrentState::Won; }
    int GetSimulationValue() const;  // smaller is better
    const BotRunStatistics& Stats() const { return _currentRunStats; }

private:
    void ExecuteUserAction(BaseUserAction& action) override;
    void AddStockCard();

    LevelContext _context;
    LevelConfig _config;
    SolitaireEngine _solitaireEngine;
    LogicRun _run;
    BotRunStatistics _currentRunStats;
};
