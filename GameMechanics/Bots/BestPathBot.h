#pragma once

#include "GameMechanics/Bots/Bot.h"

// A breadth-first search for the way to win a level with the fewest draws. Each round makes every line of play one move longer. If there
// are too many lines, only the more promising half is continued.
class BestPathBot final : public IBot {
public:
    // Returns the best run; empty if none was won.
    const std::vector<BotRunStatistics>& CandidateStats() const override { return _candidateStats; }
    const std::vector<BotRunStatistics>& AllStats() const override { return _allStats; }
    void Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input, LevelDifficulty difficulty,
                    int numOfRiggedCards, BotSeedMinLock* seedMinLock) override;
    void Run() override;

private:
    struct Line {
        std::vector<int32_t> steps;
        int SimulationValue;  // estimate for the line without its last step; smaller is better
    };

    void PlayLine(const Line& line);
    void KeepBestLines();

    int64_t _seed = 0;
    std::string _levelName;
    LevelSettingsInput _settings;
    BotInput _botInput;
    int32_t _fewestCards = INT32_MAX;  // with which a line was won so far
    std::vector<Line> _nextLines;
    std::vector<BotRunStatistics> _candidateStats;
    std::vector<BotRunStatistics> _allStats;
};
