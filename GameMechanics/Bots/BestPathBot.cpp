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
    if (worker.IsFinished()) {
        if (stats.OnlyDeckNextCard < _currentIdealSize) {
            _currentIdealSize = stats.OnlyDeckNextCard;
            _candidateStats = {stats};
        }
        _allStats.push_back(stats);
        return;
    }

    int32_t uselessDeckSize = std::min(_currentIdealSize, MaxIdealDeckSize);
    if (stats.OnlyDeckNextCard >= uselessDeckSize || line.steps.size() >= MaxMoves)
        return;
    for (int32_t step : worker.AvailableActions()) {
        auto steps = line.steps;
        steps.push_back(step);
        _nextLines.push_back({std::move(steps), worker.GetSimulationValue()});
    }
}

void BestPathBot::KeepBestLines() {
    std::stable_sort(_nextLines.begin(), _nextLines.end(), [](auto& a, auto& b) { return a.SimulationValue < b.SimulationValue; });
    if (_nextLines.size() > MaxLines)
        _nextLines.resize(_nextLines.size() / 2);
}
