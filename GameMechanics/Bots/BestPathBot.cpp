#include "GameMechanics/Bots/BestPathBot.h"

#include "GameMechanics/Bots/BestPathBotMiniWorker.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
constexpr int MaxIdealDeckSize = 30;
constexpr size_t MaxLines = 100;
constexpr size_t MaxMoves = 300;  // ends a line that repeats a move without effect
}  // namespace

void BestPathBot::Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input, LevelDifficulty, int,
                             BotSeedMinLock*) {
    _seed = seed;
    _levelName = std::move(levelName);
    _settings = std::move(level);
    _botInput = input;
}

// Starts with an empty line of play. Each round makes all lines one move longer, until every line is won or has been given up.
void BestPathBot::Run() {
    Guard(Compose("best path of ", _levelName, ", seed ", _seed), [&] {
        PlayLine({});
        while (!_nextLines.empty()) {
            auto lines = std::move(_nextLines);
            _nextLines.clear();
            for (auto& line : lines)
                PlayLine(line);
            KeepBestLines();
        }
    });
}

// Plays the line. If the level isn't won yet, adds all lines that continue it by one step.
void BestPathBot::PlayLine(const Line& line) {
    BestPathBotMiniWorker worker(_seed, _settings, _botInput);
    worker.ExecuteAllActions(line.steps);

    auto& stats = worker.Stats();
    int32_t drawnCards = stats.OnlyDeckNextCard;
    if (worker.IsFinished()) {
        if (drawnCards < _fewestCards) {
            _fewestCards = drawnCards;
            _candidateStats = {stats};  // only the best game
        }
        _allStats.push_back(stats);
        return;
    }

    bool needsTooManyCards = drawnCards >= std::min(_fewestCards, MaxIdealDeckSize);
    if (needsTooManyCards || line.steps.size() >= MaxMoves)
        return;

    // GetSimulationValue() estimates how promising the line is, for KeepBestLines().
    for (int32_t step : worker.AvailableActions()) {
        auto steps = line.steps;
        steps.push_back(step);
        _nextLines.push_back({std::move(steps), worker.GetSimulationValue()});
    }
}

// If there are too many lines of play, keeps only the more promising half.
void BestPathBot::KeepBestLines() {
    std::stable_sort(_nextLines.begin(), _nextLines.end(), [](auto& a, auto& b) { return a.SimulationValue < b.SimulationValue; });
    if (_nextLines.size() > MaxLines)
        _nextLines.resize(_nextLines.size() / 2);
}
