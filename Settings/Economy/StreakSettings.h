#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Services/Bundles/DataAssetSettings.h"

// The rewards for streaks, which are several cards played in a row.
struct StreakSettings : DataAssetSettings<StreakSettings> {
    int32_t enabledFromLevel = 3;
    std::vector<OneStreakData> streaks;
    bool nextCardStreakEnabled = true;
    int32_t nextCardStreakUnlocked = 27;
    std::vector<OneStreakData> nextCardStreaks;
    std::vector<CardSettingsInfo> randomCards;
    RECORD(StreakSettings, enabledFromLevel, streaks, nextCardStreakEnabled, nextCardStreakUnlocked, nextCardStreaks, randomCards)

    // Returns the streak settings of a level. `userLevel` is its number in the journey, the order of all levels. A board can have streaks
    // of its own.
    LevelStreakSettings CreateForLevel(int userLevel, const LevelSettingsBoard& board) const;
    std::string ValidateSettings() const;
};
