#include "Simulation/BotSettings.h"

#include "Settings/Economy/StreakSettings.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Random/Random.h"

#include <algorithm>
#include <climits>

bool BotSettings::Wants(int userLevel) const {
    auto has = [&](auto& list) { return std::find(list.begin(), list.end(), userLevel) != list.end(); };
    return userLevel >= levelRangeStart && userLevel < levelRangeEnd && (whiteListReportList.empty() || has(whiteListReportList)) &&
           !has(batchReportBlacklist);
}

BotInput BotSettings::GetInput(const LevelSettingsBoard& board) const {
    BotInput input;
    input.BotOutput = BotOutput;
    input.AlgorithmType = AlgorithmType;
    input.percentile = percentile;
    input.maxBranches = maxBranches;
    input.maxTopIdealDeckSize = maxTopIdealDeckSize;
    input.StreakSettings = StreakSettings::Instance().CreateForLevel(INT_MAX, board);  // all that there will ever be
    input.PropellerHelper = GameplaySettings::Instance().CreatePropellerHelper();
    return input;
}

std::vector<int64_t> BotSettings::GenerateSeeds(const LevelSettingsSeeds& stored) const {
    std::vector<int64_t> seeds;
    if (reuseSeeds) {
        for (auto& output : stored.botOutputs)
            seeds.push_back(output.Seed);
        return seeds;
    }
    FreeRandom random;
    int64_t next = seedRangeStart;
    for (int i = 0; i < seedCount; ++i)
        seeds.push_back(randomizeSeeds ? static_cast<int64_t>(random.Next() >> 1) : next += seedIncrement);
    return seeds;
}
