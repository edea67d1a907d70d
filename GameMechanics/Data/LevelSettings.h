#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/LevelEffectSettings.h"
#include "GameMechanics/Data/StreakData.h"

class FreeRandom;

ENUM(RandomnessAlgorithm, int32_t, Simple, Fast)

struct LevelSettingsBoard {
    std::vector<Held<TableElementSettings>> allTableObjects;  // in drawing order
    std::vector<LevelEffectSettings> LevelEffects;
    std::vector<CardSettingsInfo> RiggedDeck;  // on top of the stock; the last is drawn first
    std::vector<OneStreakData> customStreaks;
    ::RandomnessAlgorithm RandomnessAlgorithm = ::RandomnessAlgorithm::Simple;
    int32_t MinPowerUpIndex = 0;  // the fewest stock cards above a power-up card
    RECORD(LevelSettingsBoard, allTableObjects, LevelEffects, RiggedDeck, customStreaks, RandomnessAlgorithm, MinPowerUpIndex)
};

// A seed that the solver has played, with what it found.
struct BotOutputData {
    int64_t Seed = 0;
    int32_t IdealDeckSize = 0;
    int32_t NextCardIn20 = 0;
    int32_t NextCardIn10 = 0;
    int32_t TotalActions = 0;
    int32_t TotalStreaks = 0;
    int32_t TotalBranches = 0;
    RECORD(BotOutputData, Seed, IdealDeckSize, NextCardIn20, NextCardIn10, TotalActions, TotalStreaks, TotalBranches)

    // The better one first: fewer cards, then more streaks, then fewer draws.
    static bool IsBetter(const BotOutputData& a, const BotOutputData& b);
};

struct SuperCopterSeeds {
    std::vector<BotOutputData> m1, m2, m3;
    RECORD(SuperCopterSeeds, m1, m2, m3)
};

struct LevelSettingsSeeds {
    std::vector<BotOutputData> botOutputs;
    std::vector<BotOutputData> m1, m2, m3;  // for runs that begin with a gift of this level
    SuperCopterSeeds scSeeds;
    int32_t startDeckSize = 0;  // 0: follows from botOutputs
    int32_t additionalDeckCardsSize = 0;
    RECORD(LevelSettingsSeeds, botOutputs, m1, m2, m3, scSeeds, startDeckSize, additionalDeckCardsSize)

    bool HasMomGifts() const { return !m1.empty() && !m2.empty() && !m3.empty(); }
    bool HasSuperCopterSeeds() const { return !scSeeds.m1.empty() && !scSeeds.m2.empty() && !scSeeds.m3.empty(); }
    int GetMomsGiftIdealDeckSize() const { return botOutputs.empty() ? 0 : botOutputs.front().IdealDeckSize + 1; }
};

// Everything the engine needs of a level. Play changes it, so every run has its own copy.
struct LevelSettingsInput {
    LevelSettingsBoard Board;
    LevelSettingsSeeds Seeds;
    RECORD(LevelSettingsInput, Board, Seeds)

    int GetMomsGiftIdealDeckSize() const { return Seeds.GetMomsGiftIdealDeckSize(); }
};

// A level file, "Settings/Levels/Level" and its number.
struct LevelSettings {
    LevelSettingsInput Input;
    int32_t ForceMatchAmount = 10;
    int32_t StartExtraCards = 0;
    int32_t MomsGiftLevel = 0;
    bool MomGiftControlOn = false;
    bool UseMagnet = false, UseBalloon = false, UseZeppelin = false;
    int64_t LastResimulatedTimestamp = 0;
    int64_t LastReworkedTimestmap = 0;
    RECORD(LevelSettings, Input, ForceMatchAmount, StartExtraCards, MomsGiftLevel, MomGiftControlOn, UseMagnet, UseBalloon, UseZeppelin,
           LastResimulatedTimestamp, LastReworkedTimestmap)

    // Reads a level that may have been downloaded: sizes are bounded, and a faulty one is refused.
    static LevelSettings Read(std::string_view text);
    // Throws JsonError for an element that this game can't make, or for one that it would deal or turn into.
    static void CheckContent(const TableElementSettings& element);
    std::string ToText() const;  // as it stands in its file

    LevelSettingsInput CloneInput() const { return Input; }
    // The first thing that is wrong, in words for whoever builds the level; empty when all is right.
    std::string FindFault() const;
    bool CheckLevelValidation(std::string_view name) const;  // and says in the log what is wrong
    int GetCurrentMaxDepth() const;  // how many elements lie over each other at most

    int CalculateAvgDeckSize() const;
    // For each deck size the best few of its seeds.
    static std::vector<BotOutputData> FilterUniform(const std::vector<BotOutputData>& outputs, int minDeckSize, int maxDeckSize,
                                                    int maxPerSeed);
};

// The cards that one purchase of extra cards adds to the stock, in order.
struct BuyCardsRig {
    std::vector<CardSettingsInfo> Cards;
    RECORD(BuyCardsRig, Cards)

    // Some of them match the table when drawn; the first one does, whenever there is one.
    static BuyCardsRig CreateRig(int numOfRiggedCards, int rigSize, FreeRandom& random);
};
