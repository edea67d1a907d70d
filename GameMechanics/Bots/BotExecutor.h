#pragma once

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Can a level with this seed be won, and with how few cards? Plays it without a screen: depth first, stepping back with
// the level's own undo, or one random game.
class BotExecutor final : public IBot, private IActionExecutor {
public:
    const std::vector<BotRunStatistics>& CandidateStats() const override { return _candidateStats; }
    const std::vector<BotRunStatistics>& AllStats() const override { return _allBots; }
    void Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input, LevelDifficulty difficulty,
                    int numOfRiggedCards, BotSeedMinLock* seedMinLock) override;
    void Run() override;

    // The cards of the best way so far, 0 for a draw.
    const std::vector<int32_t>& BestLine() const { return _bestLine; }
    int64_t Positions() const { return _positions; }
    bool HasFailed() const { return _failed; }  // the log says why
    // Before Initialize: random games are then played the same again.
    void SetFreeSeed(uint64_t seed) { _free = FreeRandom(seed); }

private:
    // The position before one move of the current way.
    struct ActionStack {
        List<int32_t> OtherActions;      // cards not tried yet, the best first
        List<int32_t> AvailableActions;  // all of them
        ::BotRunStatistics BotRunStatistics;
        SolitaireEngine::Mark mark;
        int stockCards;
        int32_t card;  // played from here; 0: drawn
    };

    void PlayAll();
    void ExecuteUserAction(BaseUserAction& action) override;
    void AddStockCard();
    void PlayCard(ActionStack* resumed, const BestMove& best);
    ActionStack MakePoint();
    void FinishCurrentStack(LevelCurrentState result);
    ActionStack* FindNextStack();
    void StepBack(const ActionStack& point);
    BestMove GetNextCardAction(const ActionStack* resumed);
    void EnsureStock();

    LevelSurroundings _surroundings;
    LevelConfig _config;
    std::optional<SolitaireEngine> _solitaireEngine;
    LogicRun _run;
    FreeRandom _free;
    std::vector<ActionStack> _actionStack;
    std::vector<BotRunStatistics> _allBots;
    std::vector<BotRunStatistics> _candidateStats;
    BotRunStatistics _currentRunStats;
    std::vector<int32_t> _bestLine;
    int32_t _idIncrement = 0;
    BotInput _botInput;
    int32_t _currentTopIdealSize = INT32_MAX;
    std::string _levelName;
    std::string _name;  // for reports
    bool _failed = false;
    bool _interrupted = false;
    bool _minCardsBreak = false;
    BotSeedMinLock* _minLock = nullptr;
    CardActions _availableBaseCardActions;
    int64_t _positions = 0;
};

// The run at this share of a sorted list; none beyond its end.
const BotRunStatistics* GetEntry(const std::vector<BotRunStatistics>& candidates, double percentile);
