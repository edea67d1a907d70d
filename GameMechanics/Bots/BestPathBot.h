#pragma once

#include "GameMechanics/Bots/Bot.h"

// Looks for the way that draws the fewest cards, many lines of play side by side: each gets one step longer, and of too many
// only the more promising half goes on.
class BestPathBot final : public IBot {
public:
    const std::vector<BotRunStatistics>& CandidateStats() const override { return _candidateStats; }  // the best one, if any
    const std::vector<BotRunStatistics>& AllStats() const override { return _allStats; }
    void Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input, LevelDifficulty difficulty,
                    int numOfRiggedCards, BotSeedMinLock* seedMinLock) override;
    void Run() override;

private:
    struct Line {
        std::vector<int32_t> steps;
        int SimulationValue;  // of the line that it continues
    };

    void Play(const Line& line);
    void KeepTheBest();

    int64_t _seed = 0;
    std::string _levelName;
    LevelSettingsInput _settings;
    BotInput _botInput;
    int32_t _currentIdealSize = INT32_MAX;
    std::vector<Line> _nextLines;
    std::vector<BotRunStatistics> _candidateStats;
    std::vector<BotRunStatistics> _allStats;
};
