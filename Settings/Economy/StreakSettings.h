#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/StreakData.h"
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

    std::string ValidateSettings() const;
};
