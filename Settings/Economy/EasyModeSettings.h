#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"
#include "Services/Bundles/DataAssetSettings.h"

// The help for a player after AttemptFrom to AttemptTo losses in a row. In winningTemplates, both numbers count wins in a row.
struct EasyModeAttemptsInfo {
    int32_t AttemptFrom = 0, AttemptTo = 0;
    int32_t NumberOfRiggedCards = 0, BonusCards = 0, NumberOfLastRiggedCards = 0;
    bool OverrideMomsGiftControl = false;
    RECORD(EasyModeAttemptsInfo, AttemptFrom, AttemptTo, NumberOfRiggedCards, BonusCards, NumberOfLastRiggedCards, OverrideMomsGiftControl)
};

struct EasyModeLevelDifficultyInfo {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Hard;
    std::vector<EasyModeAttemptsInfo> AttemptsRange;
    RECORD(EasyModeLevelDifficultyInfo, LevelDifficulty, AttemptsRange)
};

struct EasyModeTemplateSettings {
    int32_t LevelFrom = 0, LevelEnd = 0;
    std::vector<EasyModeLevelDifficultyInfo> Attempts;
    RECORD(EasyModeTemplateSettings, LevelFrom, LevelEnd, Attempts)
    bool Covers(int level) const { return LevelFrom <= level && level <= LevelEnd; }
};

struct EasyModeOverrideInfo {
    int32_t UserLevel = 0;
    std::vector<EasyModeAttemptsInfo> AttemptsRange;
    RECORD(EasyModeOverrideInfo, UserLevel, AttemptsRange)
};

// Adapts the difficulty to the player. After several losses in a row, the deck gets more cards, and more of its cards match a card on the
// table. After many wins in a row, the deck gets fewer cards.
struct EasyModeSettings : DataAssetSettings<EasyModeSettings> {
    std::vector<EasyModeTemplateSettings> templates;
    std::vector<EasyModeOverrideInfo> overrides;
    std::vector<EasyModeLevelDifficultyInfo> solitaireLeagueEntries;
    std::vector<EasyModeTemplateSettings> winningTemplates;
    RECORD(EasyModeSettings, templates, overrides, solitaireLeagueEntries, winningTemplates)

    // numberOfTries: how often the player has lost this level in a row
    int GetNumberOfRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetBonusCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetNumberOfLastRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetNumberOfRiggedCardsForSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const;
    int GetBonusCardsSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const;
    int GetBonusCardsWinningStreak(int userLevel, LevelDifficulty difficulty, int winningStreak) const;
    bool GetOverrideMomsGiftControl(int userLevel, LevelDifficulty difficulty, int currentWinningStreak) const;

private:
    EasyModeAttemptsInfo FindHelp(int userLevel, LevelDifficulty difficulty, int lossesInARow) const;
    const std::vector<EasyModeAttemptsInfo>* FindHelpTable(int userLevel, LevelDifficulty difficulty) const;
};
