#pragma once

#include "GameMechanics/Bots/Bot.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "Services/Bundles/DataAssetSettings.h"

// The help that a player has earned with earlier wins: Mom's Gift and the Golden Zeppelin.
struct BroughtGift {
    int momGiftLevel = 0;
    bool superCopterEnabled = false;

    std::optional<MomsGiftLevelStarter> CreateStarter() const;  // empty if momGiftLevel is 0
};

// Settings for the simulation of levels. They are read from "TempSettings/BotSettings"; the command line can override them.
struct BotSettings : TempDataAsset<BotSettings> {
    // Which seeds to play.
    bool reuseSeeds = true;  // true: plays the seeds stored in the level file; false: new ones
    int32_t seedCount = 0;
    int32_t seedRangeStart = 1;  // the first seed is this plus seedIncrement
    int32_t seedIncrement = 1;
    bool randomizeSeeds = false;

    // The solver that looks for the fewest cards.
    ::BotType BotType = ::BotType::Standard;
    ::AlgorithmType AlgorithmType = ::AlgorithmType::Random;
    int32_t randomTriesPerSeed = 1000;
    int32_t maxTopIdealDeckSize = 30;  // a random game with more draws is given up
    int32_t maxBranches = 100;         // backtracking ends after this many won games
    ::BotOutput BotOutput = ::BotOutput::Best;
    double percentile = 0.01;

    // The simulated player that plays with the level's own deck, and how often it plays.
    WinRateBotType winRateBotType = WinRateBotType::Default;
    int32_t totalRuns = 2000;

    // Each level is played without Mom's Gift (a bonus for won levels in a row). If players can have the gift at that level, the level
    // is also played with each stage of the gift up to this one.
    int32_t MomsGiftLevel = 3;
    bool enabledSuperCopter = false;  // the player also brings the Golden Zeppelin

    // Which levels of the journey to play. levelRangeEnd itself isn't played.
    int32_t levelRangeStart = 1, levelRangeEnd = 1000;
    std::vector<int32_t> whiteListReportList;  // if not empty, only these levels
    std::vector<int32_t> batchReportBlacklist;
    bool writeLogs = false;  // logs a line for each result

    RECORD(BotSettings, reuseSeeds, seedCount, seedRangeStart, seedIncrement, randomizeSeeds, BotType, AlgorithmType, randomTriesPerSeed,
           maxTopIdealDeckSize, maxBranches, BotOutput, percentile, winRateBotType, totalRuns, MomsGiftLevel, enabledSuperCopter,
           levelRangeStart, levelRangeEnd, whiteListReportList, batchReportBlacklist, writeLogs)

    bool Includes(int userLevel) const;
    BotInput GetInput(const LevelSettingsInput& level, BroughtGift gift) const;
    std::vector<int64_t> GenerateSeeds(const LevelSettingsSeeds& stored) const;
};
