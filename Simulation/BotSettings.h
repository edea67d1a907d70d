#pragma once

#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "Services/Bundles/DataAssetSettings.h"

// What wins in a row bring into a level.
struct BroughtGift {
    int momGiftLevel = 0;
    bool superCopterEnabled = false;

    std::optional<MomsGiftLevelStarter> CreateStarter() const;  // none at level 0
};

// How levels are simulated: what stands in "TempSettings/BotSettings", and what a command line says instead.
struct BotSettings : TempDataAsset<BotSettings> {
    // Which seeds.
    bool reuseSeeds = true;  // those that the level has; otherwise new ones
    int32_t seedCount = 0;
    int32_t seedRangeStart = 1;  // the first one lies one step behind it
    int32_t seedIncrement = 1;
    bool randomizeSeeds = false;

    // Who looks for the fewest cards.
    ::BotType BotType = ::BotType::Standard;
    ::AlgorithmType AlgorithmType = ::AlgorithmType::Random;
    int32_t randomTriesPerSeed = 1000;
    int32_t maxTopIdealDeckSize = 30;  // a random game with more draws is given up
    int32_t maxBranches = 100;         // backtracking ends after so many won games
    ::BotOutput BotOutput = ::BotOutput::Best;
    double percentile = 0.01;

    // Who plays with the level's own deck, and how often.
    WinRateBotType winRateBotType = WinRateBotType::Default;
    int32_t totalRuns = 2000;

    // Levels are played without Mom's Gift and then, where players can have it, with each up to this one.
    int32_t MomsGiftLevel = 3;
    bool enabledSuperCopter = false;  // it comes along

    // Which levels of the journey; the last one is left out.
    int32_t levelRangeStart = 1, levelRangeEnd = 1000;
    std::vector<int32_t> whiteListReportList;  // only these, if there are any
    std::vector<int32_t> batchReportBlacklist;
    bool writeLogs = false;  // a line for each result

    RECORD(BotSettings, reuseSeeds, seedCount, seedRangeStart, seedIncrement, randomizeSeeds, BotType, AlgorithmType, randomTriesPerSeed,
           maxTopIdealDeckSize, maxBranches, BotOutput, percentile, winRateBotType, totalRuns, MomsGiftLevel, enabledSuperCopter,
           levelRangeStart, levelRangeEnd, whiteListReportList, batchReportBlacklist, writeLogs)

    bool Wants(int userLevel) const;
    BotInput GetInput(const LevelSettingsInput& level, BroughtGift gift) const;
    std::vector<int64_t> GenerateSeeds(const LevelSettingsSeeds& stored) const;
};
