#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Utility/RecordTypes.h"

// The state of DynamicDifficultyModel.
struct DDaInfo {
    int32_t WaitLevels = 0;             // levels to win before the easy phase begins
    int32_t OptimalFlowLevels = 0;      // levels left in the easy phase
    int32_t OptimalFlowBonusCards = 0;
    int32_t ForceLastMatchedCards = 0;  // number of cards at the bottom of the stock that are dealt to fit an open card
    int32_t CurrentWinningPenalty = 0;
    int32_t CurrentWinningStreakPenaltyDelay = 0;
    RECORD(DDaInfo, WaitLevels, OptimalFlowLevels, OptimalFlowBonusCards, ForceLastMatchedCards, CurrentWinningPenalty,
           CurrentWinningStreakPenaltyDelay)
};

// The next level of a player who has won all levels of the journey: an earlier level with another deal.
struct EndGameInfo {
    int32_t CurrentIndex = 0;
    ::LevelJourneySettings LevelJourneySettings;
    RECORD(EndGameInfo, CurrentIndex, LevelJourneySettings)
};

struct ProgressionData {
    int32_t wonLevel = 0;
    int32_t currentUserJourneyLevel = 1;
    int32_t currentLoseStreak = 0, currentWinningStreak = 0;
    std::vector<int32_t> previousPlayedLevels;  // the last levels played after the end of the journey, the oldest first
    DDaInfo ddaInfo;
    int32_t totalPlayedLevels = 0, totalWonLevels = 0;
    float winRate = 0;
    int64_t lastPaidUserLevel = 0, lastPaidTimestamp = 0;
    std::optional<::EndGameInfo> EndGameInfo;
    RECORD(ProgressionData, wonLevel, currentUserJourneyLevel, currentLoseStreak, currentWinningStreak, previousPlayedLevels, ddaInfo,
           totalPlayedLevels, totalWonLevels, winRate, lastPaidUserLevel, lastPaidTimestamp, EndGameInfo)

    void UpdateWinRate();
};
