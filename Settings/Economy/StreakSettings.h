#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Services/Bundles/DataAssetSettings.h"

// What players get for playing many cards in a row.
struct StreakSettings : DataAssetSettings<StreakSettings> {
    int32_t enabledFromLevel = 3;
    std::vector<OneStreakData> streaks;
    bool nextCardStreakEnabled = true;
    int32_t nextCardStreakUnlocked = 27;
    std::vector<OneStreakData> nextCardStreaks;
    std::vector<CardSettingsInfo> randomCards;
    RECORD(StreakSettings, enabledFromLevel, streaks, nextCardStreakEnabled, nextCardStreakUnlocked, nextCardStreaks, randomCards)

    // Returns the streaks of a level at this place of the journey. A board may have streaks of its own.
    LevelStreakSettings CreateForLevel(int userLevel, const LevelSettingsBoard& board) const;
    std::string ValidateSettings() const;
};
