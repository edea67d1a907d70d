#pragma once

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// Finds out whether a level can be won with a seed, and with how few cards. Searches depth first and goes back with the level's own undo,
// or plays a single random game (AlgorithmType). Needs no screen.
class BotExecutor final : public IBot, private IActionExecutor {
public:
    const std::vector<BotRunStatistics>& CandidateStats() const override { return _candidateStats; }
    const std::vector<BotRunStatistics>& AllStats() const override { return _allBots; }
    void Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input, LevelDifficulty difficulty,
                    int numOfRiggedCards, BotSeedMinLock* seedMinLock) override;
    void Run() override;

    // Returns the moves of the best run so far: the ids of the played cards, 0 for a draw.
    const std::vector<int32_t>& BestLine() const { return _bestLine; }
    int64_t Positions() const { return _positions; }
    bool HasFailed() const { return _failed; }  // the log has the reason
    // Makes random games repeatable. Call it before Initialize().
    void SetFreeSeed(uint64_t seed) { _free = FreeRandom(seed); }

private:
    // A position to which the search can return, and the move that it has played from there.
    struct ActionStack {
        List<int32_t> OtherActions;      // ids of cards that weren't tried yet, the best first
        List<int32_t> AvailableActions;  // ids of all cards that the search tries here
        ::BotRunStatistics BotRunStatistics;
        SolitaireEngine::Mark mark;
        int stockCards;
        int32_t card;  // id of the card that was played from here; 0 for a draw
    };

    void PlayAll();
    bool ShouldStop();
    void ExecuteUserAction(BaseUserAction& action) override;
    void AddStockCard();
    void PlayCard(ActionStack* resumed, const BestMove& best);
    ActionStack& StorePosition();
    void FinishCurrentStack(LevelCurrentState result);
    ActionStack* FindNextStack();
    void StepBack(const ActionStack& position);
    BestMove GetNextCardAction(const ActionStack* resumed);
    void RefillEmptyStock();

    LevelContext _context;
    LevelConfig _config;
    std::optional<SolitaireEngine> _solitaireEngine;
    LogicRun _run;
    FreeRandom _free;
    std::vector<ActionStack> _actionStack;  // of the current game, one before each move
    std::vector<BotRunStatistics> _allBots;
    std::vector<BotRunStatistics> _candidateStats;
    BotRunStatistics _currentRunStats;
    std::vector<int32_t> _bestLine;
    int32_t _idIncrement = 0;
    BotInput _botInput;
    int32_t _currentTopIdealSize = INT32_MAX;  // the fewest cards of the deck with which a game was won so far
    std::string _levelName;
    std::string _name;  // for error reports
    bool _failed = false;
    bool _interrupted = false;
    BotSeedMinLock* _minLock = nullptr;  // the best result of all solvers that play this seed; null if there are no others
    CardActions _availableBaseCardActions;
    int64_t _positions = 0;
};

// Returns an entry of a sorted list: the first one for percentile 0, the middle one for 0.5. Null if the list is empty or percentile is 1.
const BotRunStatistics* GetEntry(const std::vector<BotRunStatistics>& candidates, double percentile);
