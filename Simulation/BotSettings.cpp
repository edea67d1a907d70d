#include "Simulation/BotSettings.h"

#include "Settings/Economy/MomsGiftSettings.h"
#include "Settings/Economy/StreakSettings.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Random/Random.h"

#include <algorithm>
#include <climits>

std::optional<MomsGiftLevelStarter> BroughtGift::CreateStarter() const {
    if (momGiftLevel <= 0)
        return std::nullopt;
    auto starter = MomsGiftSettings::Instance().CreateByLevel(momGiftLevel);
    starter.Enabled = true;
    return starter;
}

bool BotSettings::Includes(int userLevel) const {
    auto contains = [&](auto& list) { return std::find(list.begin(), list.end(), userLevel) != list.end(); };
    bool isInRange = userLevel >= levelRangeStart && userLevel < levelRangeEnd;
    bool isOnWhiteList = whiteListReportList.empty() || contains(whiteListReportList);
    return isInRange && isOnWhiteList && !contains(batchReportBlacklist);
}

BotInput BotSettings::GetInput(const LevelSettingsInput& level, BroughtGift gift) const {
    BotInput input;
    input.BotOutput = BotOutput;
    input.AlgorithmType = AlgorithmType;
    input.percentile = percentile;
    input.maxBranches = maxBranches;
    input.maxTopIdealDeckSize = maxTopIdealDeckSize;
    // Use all streaks of the game, as at the end of the journey.
    input.StreakSettings = StreakSettings::Instance().CreateForLevel(INT_MAX, level.Board);
    input.PropellerHelper = GameplaySettings::Instance().CreatePropellerHelper();
    input.MomsGiftLevelStarter = gift.CreateStarter();
    input.enabledSuperCopter = gift.superCopterEnabled;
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
    int64_t seed = seedRangeStart;
    for (int i = 0; i < seedCount; ++i) {
        if (randomizeSeeds)
            seed = static_cast<int64_t>(random.Next() >> 1);
        else
            seed += seedIncrement;
        seeds.push_back(seed);
    }
    return seeds;
}
