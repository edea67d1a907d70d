#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/PropellerHelper.h"
#include "GameMechanics/TableElements/TableElement.h"

#include <atomic>
#include <climits>
#include <mutex>

enum class LevelDifficulty : int32_t;

// The interface of the solvers, their settings and their results. Many solvers can run in parallel, each with an engine of its own.

ENUM(BotType, int32_t, Standard, BestPath)
ENUM(AlgorithmType, int32_t, Backtracking, Random)
ENUM(BotOutput, int32_t, Best, Percentile)

// The result of one game that a solver has played.
struct BotRunStatistics {
    int32_t Id = 0;
    int32_t TotalMoves = 0;
    int32_t GetNextCard = 0;       // draws from the stock
    int32_t OnlyDeckNextCard = 0;  // draws of cards of the level's own deck: the number to minimise
    bool IsFaulted = false;
    LevelCurrentState Status = static_cast<LevelCurrentState>(0);
    int64_t Seed = 0;
    int32_t MomsGiftLevel = 0;
    int32_t TotalStreaks = 0;

    // Sorts runs with fewer draws of the deck first, then those with more streaks.
    bool operator<(const BotRunStatistics& other) const {
        return OnlyDeckNextCard != other.OnlyDeckNextCard ? OnlyDeckNextCard < other.OnlyDeckNextCard : TotalStreaks > other.TotalStreaks;
    }
};

struct BotInput {
    ::BotOutput BotOutput = ::BotOutput::Best;
    ::AlgorithmType AlgorithmType = ::AlgorithmType::Backtracking;
    double percentile = 0;
    std::optional<::MomsGiftLevelStarter> MomsGiftLevelStarter;
    bool enabledSuperCopter = false;
    int32_t maxBranches = 200;
    int32_t maxTopIdealDeckSize = 0;
    LevelStreakSettings StreakSettings;  // without streaks by default
    ::PropellerHelper PropellerHelper;   // how copters choose their targets

    bool IsBacktracking() const { return AlgorithmType == ::AlgorithmType::Backtracking; }
    bool IsRandomAlgorithm() const { return AlgorithmType == ::AlgorithmType::Random; }
};

// Shared by all runs of one simulation.
struct BotStatsMainHolder {
    std::vector<BotRunStatistics> botRunStatisticsList;
    std::atomic<bool> Interrupted = false;  // true: all runs stop
};

// Shared by all runs of one seed: the smallest number of cards that any of them needed.
class BotSeedMinLock {
public:
    explicit BotSeedMinLock(BotStatsMainHolder* holder = nullptr) : StatsMainHolder(holder) {}

    BotStatsMainHolder* const StatsMainHolder;
    int NumCards() const { return _numCards; }
    void Save(int numCards) {
        std::lock_guard lock(_myLock);
        if (numCards < _numCards)
            _numCards = numCards;
    }

private:
    std::mutex _myLock;
    std::atomic<int> _numCards = INT_MAX;
};

class IBot {
public:
    virtual ~IBot() = default;
    virtual const std::vector<BotRunStatistics>& CandidateStats() const = 0;  // the runs that it proposes as its result
    virtual const std::vector<BotRunStatistics>& AllStats() const = 0;        // all won runs that it has kept
    virtual void Run() = 0;
    virtual void Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input,
                            LevelDifficulty difficulty, int numOfRiggedCards, BotSeedMinLock* seedMinLock) = 0;
};
