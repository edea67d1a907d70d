#pragma once

#include "GameMechanics/Data/LevelConfig.h"
#include "Services/Bundles/DataAssetSettings.h"

// What many cards in a row bring.
struct StreakSettings : DataAssetSettings<StreakSettings> {
    int32_t enabledFromLevel = 3;
    std::vector<OneStreakData> streaks;
    bool nextCardStreakEnabled = true;
    int32_t nextCardStreakUnlocked = 27;
    std::vector<OneStreakData> nextCardStreaks;
    std::vector<CardSettingsInfo> randomCards;
    RECORD(StreakSettings, enabledFromLevel, streaks, nextCardStreakEnabled, nextCardStreakUnlocked, nextCardStreaks, randomCards)

    // Those of a level at this place of the journey; a board may have its own.
    LevelStreakSettings CreateForLevel(int userLevel, const LevelSettingsBoard& board) const;
    std::string ValidateSettings() const;
};
