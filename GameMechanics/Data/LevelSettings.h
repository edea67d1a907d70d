#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/LevelEffectSettings.h"
#include "GameMechanics/Data/StreakData.h"

class FreeRandom;

// Level files contain the numbers: never change one.
ENUM(RandomnessAlgorithm, int32_t, Simple = 0, Fast = 1)

struct LevelSettingsBoard {
    std::vector<ClonePtr<TableElementSettings>> allTableObjects;  // in drawing order: later ones lie on top
    std::vector<LevelEffectSettings> LevelEffects;
    std::vector<CardSettingsInfo> RiggedDeck;  // cards on top of the stock; the last one is drawn first
    std::vector<OneStreakData> customStreaks;
    ::RandomnessAlgorithm RandomnessAlgorithm = ::RandomnessAlgorithm::Simple;
    int32_t MinPowerUpIndex = 0;  // at least so many stock cards lie above a power-up
    RECORD(LevelSettingsBoard, allTableObjects, LevelEffects, RiggedDeck, customStreaks, RandomnessAlgorithm, MinPowerUpIndex)
};

// A seed of a level, with what the solver has found out about it.
struct BotOutputData {
    int64_t Seed = 0;
    int32_t IdealDeckSize = 0;
    int32_t NextCardIn20 = 0;
    int32_t NextCardIn10 = 0;
    int32_t TotalActions = 0;
    int32_t TotalStreaks = 0;
    int32_t TotalBranches = 0;
    RECORD(BotOutputData, Seed, IdealDeckSize, NextCardIn20, NextCardIn10, TotalActions, TotalStreaks, TotalBranches)

    // Returns whether a is better than b. The seed that needs fewer cards is better. If both are equal, the one with more streaks is
    // better, then the one with fewer draws.
    static bool IsBetter(const BotOutputData& a, const BotOutputData& b);
};

struct SuperCopterSeeds {
    std::vector<BotOutputData> m1, m2, m3;
    RECORD(SuperCopterSeeds, m1, m2, m3)
};

struct LevelSettingsSeeds {
    std::vector<BotOutputData> botOutputs;
    std::vector<BotOutputData> m1, m2, m3;  // for runs that begin with level 1, 2 or 3 of Mom's Gift, a bonus for wins in a row
    SuperCopterSeeds scSeeds;
    int32_t startDeckSize = 0;  // 0: taken from botOutputs
    int32_t additionalDeckCardsSize = 0;
    RECORD(LevelSettingsSeeds, botOutputs, m1, m2, m3, scSeeds, startDeckSize, additionalDeckCardsSize)

    bool HasMomGifts() const { return !m1.empty() && !m2.empty() && !m3.empty(); }
    bool HasSuperCopterSeeds() const { return !scSeeds.m1.empty() && !scSeeds.m2.empty() && !scSeeds.m3.empty(); }
    int GetMomsGiftIdealDeckSize() const { return botOutputs.empty() ? 0 : botOutputs.front().IdealDeckSize + 1; }
};

// Everything that the engine needs from a level file. Playing changes it, so every run has its own copy.
struct LevelSettingsInput {
    LevelSettingsBoard Board;
    LevelSettingsSeeds Seeds;
    RECORD(LevelSettingsInput, Board, Seeds)

    int GetMomsGiftIdealDeckSize() const { return Seeds.GetMomsGiftIdealDeckSize(); }
};

// The content of a level file. The file is called "Settings/Levels/Level" and its number.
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

    // Reads a level that may have been downloaded. Throws JsonError if it is faulty or too large.
    static LevelSettings Read(std::string_view text);
    // Throws JsonError if this version of the game doesn't know the element, or a card that the element can deal or turn into.
    static void CheckContent(const TableElementSettings& element);
    std::string ToText() const;  // the text of its file

    LevelSettingsInput CloneInput() const { return Input; }
    // Returns the first fault as a text for the designer of the level; empty if there is none.
    std::string FindFault() const;
    bool CheckLevelValidation(std::string_view name) const;  // true if there is no fault; writes a fault to the log
    int GetCurrentMaxDepth() const;  // length of the longest chain of elements that cover each other

    int CalculateAvgDeckSize() const;
    // Returns the best seeds for each deck size from minDeckSize to maxDeckSize, at most maxPerSeed for each size.
    static std::vector<BotOutputData> FilterUniform(const std::vector<BotOutputData>& outputs, int minDeckSize, int maxDeckSize,
                                                    int maxPerSeed);
};

// The cards that one purchase of extra cards adds to the stock, in the order in which they are drawn.
struct BuyCardsRig {
    std::vector<CardSettingsInfo> Cards;
    RECORD(BuyCardsRig, Cards)

    // Creates rigSize cards; numOfRiggedCards of them match the table when they are drawn. The first card is always a
    // matching one, if there are any.
    static BuyCardsRig CreateRig(int numOfRiggedCards, int rigSize, FreeRandom& random);
};
