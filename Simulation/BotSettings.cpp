#include "Simulation/BotSettings.h"

#include "Settings/Economy/MomsGiftSettings.h"
#include "Settings/Economy/StreakSettings.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Contains.h"
#include "Utility/Random/Random.h"

#include <climits>

std::optional<MomsGiftLevelStarter> BroughtGift::CreateStarter() const {
    if (momGiftLevel <= 0)
        return std::nullopt;
    auto starter = MomsGiftSettings::Instance().CreateByLevel(momGiftLevel);
    starter.Enabled = true;
    return starter;
}

bool BotSettings::Includes(int userLevel) const {
    bool isInRange = userLevel >= levelRangeStart && userLevel < levelRangeEnd;
    bool isOnWhiteList = whiteListReportList.empty() || Contains(whiteListReportList, userLevel);
    return isInRange && isOnWhiteList && !Contains(batchReportBlacklist, userLevel);
}

// Returns the settings for a bot that looks for the smallest deck with which the level can be won.
BotInput BotSettings::GetInput(const LevelSettingsInput& level, BroughtGift gift) const {
    BotInput input;
    // How the bot searches, and when it gives up.
    input.AlgorithmType = AlgorithmType;
    input.maxBranches = maxBranches;
    input.maxTopIdealDeckSize = maxTopIdealDeckSize;
    // Which of its won games is the result: the best one, or the one at a percentile.
    input.BotOutput = BotOutput;
    input.percentile = percentile;

    // The bot gets all bonuses for playing cards in a row, as players do at the end of the journey.
    input.StreakSettings = StreakSettings::Instance().CreateForLevel(/*userLevel=*/INT_MAX, level.Board);
    // Chooses the cards that copters take away.
    input.PropellerHelper = GameplaySettings::Instance().CreatePropellerHelper();
    // The help that a player would bring from earlier wins.
    input.MomsGiftLevelStarter = gift.CreateStarter();
    input.enabledSuperCopter = gift.superCopterEnabled;
    return input;
}

// Returns the seeds to play: those of the level file, random ones, or every seedIncrement-th number after seedRangeStart.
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
            seed += seedIncrement;  // before the first use, too
        seeds.push_back(seed);
    }
    return seeds;
}
