#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Utility/RecordTypes.h"

// How hard the next levels shall be.
struct DDaInfo {
    int32_t WaitLevels = 0, OptimalFlowLevels = 0, OptimalFlowBonusCards = 0, ForceLastMatchedCards = 0, CurrentWinningPenalty = 0,
            CurrentWinningStreakPenaltyDelay = 0;
    RECORD(DDaInfo, WaitLevels, OptimalFlowLevels, OptimalFlowBonusCards, ForceLastMatchedCards, CurrentWinningPenalty, CurrentWinningStreakPenaltyDelay)
};

// Where the player is once the journey has ended.
struct EndGameInfo {
    int32_t CurrentIndex = 0;
    std::optional<::LevelJourneySettings> LevelJourneySettings;
    RECORD(EndGameInfo, CurrentIndex, LevelJourneySettings)
};

// How far the player has come, as saved.
struct ProgressionData {
    int32_t wonLevel = 0, currentUserJourneyLevel = 1, currentLoseStreak = 0, currentWinningStreak = 0;
    std::vector<int32_t> previousPlayedLevels;
    DDaInfo ddaInfo;
    int32_t totalPlayedLevels = 0, totalWonLevels = 0;
    float winRate = 0;
    int64_t lastPaidUserLevel = 0, lastPaidTimestamp = 0;
    std::optional<::EndGameInfo> EndGameInfo;
    RECORD(ProgressionData, wonLevel, currentUserJourneyLevel, currentLoseStreak, currentWinningStreak, previousPlayedLevels, ddaInfo,
           totalPlayedLevels, totalWonLevels, winRate, lastPaidUserLevel, lastPaidTimestamp, EndGameInfo)
};
