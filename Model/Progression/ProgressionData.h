#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Utility/RecordTypes.h"

// For a while levels are easier, or a little harder, than they are written.
struct DDaInfo {
    int32_t WaitLevels = 0;             // before the easy phase begins
    int32_t OptimalFlowLevels = 0;      // left of the easy phase
    int32_t OptimalFlowBonusCards = 0;
    int32_t ForceLastMatchedCards = 0;  // at the bottom of the stock
    int32_t CurrentWinningPenalty = 0;
    int32_t CurrentWinningStreakPenaltyDelay = 0;
    RECORD(DDaInfo, WaitLevels, OptimalFlowLevels, OptimalFlowBonusCards, ForceLastMatchedCards, CurrentWinningPenalty,
           CurrentWinningStreakPenaltyDelay)
};

// Behind the last level of the journey old friends come back, freshly shuffled.
struct EndGameInfo {
    int32_t CurrentIndex = 0;
    ::LevelJourneySettings LevelJourneySettings;
    RECORD(EndGameInfo, CurrentIndex, LevelJourneySettings)
};

struct ProgressionData {
    int32_t wonLevel = 0;
    int32_t currentUserJourneyLevel = 1;
    int32_t currentLoseStreak = 0, currentWinningStreak = 0;
    std::vector<int32_t> previousPlayedLevels;  // of the end game, the oldest first
    DDaInfo ddaInfo;
    int32_t totalPlayedLevels = 0, totalWonLevels = 0;
    float winRate = 0;
    int64_t lastPaidUserLevel = 0, lastPaidTimestamp = 0;
    std::optional<::EndGameInfo> EndGameInfo;
    RECORD(ProgressionData, wonLevel, currentUserJourneyLevel, currentLoseStreak, currentWinningStreak, previousPlayedLevels, ddaInfo,
           totalPlayedLevels, totalWonLevels, winRate, lastPaidUserLevel, lastPaidTimestamp, EndGameInfo)

    void UpdateWinRate();
};
