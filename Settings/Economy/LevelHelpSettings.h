#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "GameMechanics/Data/MomsGift.h"
#include "GameMechanics/Data/StreakData.h"
#include "Services/Bundles/DataAssetSettings.h"

// What makes a level easier or harder for one player.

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

// Who loses again and again gets help; who wins for long a little less of it.
struct EasyModeSettings : DataAssetSettings<EasyModeSettings> {
    std::vector<EasyModeTemplateSettings> templates;
    std::vector<EasyModeOverrideInfo> overrides;
    std::vector<EasyModeLevelDifficultyInfo> solitaireLeagueEntries;
    std::vector<EasyModeTemplateSettings> winningTemplates;
    RECORD(EasyModeSettings, templates, overrides, solitaireLeagueEntries, winningTemplates)

    int GetNumberOfRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetBonusCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetNumberOfLastRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
    int GetNumberOfRiggedCardsForSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const;
    int GetBonusCardsSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const;
    int GetBonusCardsWinningStreak(int userLevel, LevelDifficulty difficulty, int winningStreak) const;
    bool GetOverrideMomsGiftControl(int userLevel, LevelDifficulty difficulty, int currentWinningStreak) const;

private:
    EasyModeAttemptsInfo FindByLosses(int userLevel, LevelDifficulty difficulty, int numberOfTries) const;
};

struct StreakSettings : DataAssetSettings<StreakSettings> {
    int32_t enabledFromLevel = 3;
    std::vector<OneStreakData> streaks;
    bool nextCardStreakEnabled = true;
    int32_t nextCardStreakUnlocked = 27;
    std::vector<OneStreakData> nextCardStreaks;
    std::vector<CardSettingsInfo> randomCards;
    RECORD(StreakSettings, enabledFromLevel, streaks, nextCardStreakEnabled, nextCardStreakUnlocked, nextCardStreaks, randomCards)

    std::string ValidateSettings() const;
};

struct MomsGiftSettings : DataAssetSettings<MomsGiftSettings> {
    int32_t UnlockLevel = 30, SeedsControlLevel = 50;
    std::vector<MomsGiftReward> Rewards;
    RECORD(MomsGiftSettings, UnlockLevel, SeedsControlLevel, Rewards)

    int MaxStreak() const { return static_cast<int>(Rewards.size()); }
    MomsGiftLevelStarter CreateByLevel(int level) const;
};

struct IntroductionLevelsRange {
    int32_t From = 0, To = 0;
    RECORD(IntroductionLevelsRange, From, To)
};

// The way from the first level to the last.
struct UserJourneySettings : DataAssetSettings<UserJourneySettings> {
    std::vector<LevelJourneySettings> levelJourneySettingsList;  // the first is level 1
    std::vector<LevelJourneySettings> gardenLeagueList;          // what the levels behind the last one are like, in turn
    std::vector<IntroductionLevelsRange> introductionLevelsRanges;
    int32_t minEndGameLevelIndex = 20, maxEndGameLevelIndex = 300;
    RECORD(UserJourneySettings, levelJourneySettingsList, gardenLeagueList, introductionLevelsRanges, minEndGameLevelIndex,
           maxEndGameLevelIndex)

    bool IsIntroductionLevel(int level) const;
    std::string ValidateSettings() const;
};
