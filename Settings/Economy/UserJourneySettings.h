#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Services/Bundles/DataAssetSettings.h"

#include <optional>

struct IntroductionLevelsRange {
    int32_t From = 0, To = 0;
    RECORD(IntroductionLevelsRange, From, To)
};

// The journey: the order of the levels and the difficulty of each.
struct UserJourneySettings : DataAssetSettings<UserJourneySettings> {
    std::vector<LevelJourneySettings> levelJourneySettingsList;  // the first entry is level 1
    std::vector<LevelJourneySettings> gardenLeagueList;          // for the levels after the end of the journey, repeated in this order
    std::vector<IntroductionLevelsRange> introductionLevelsRanges;
    int32_t minEndGameLevelIndex = 20, maxEndGameLevelIndex = 300;
    RECORD(UserJourneySettings, levelJourneySettingsList, gardenLeagueList, introductionLevelsRanges, minEndGameLevelIndex,
           maxEndGameLevelIndex)

    bool IsIntroductionLevel(int level) const;
    std::optional<int> FindLevelWithFile(int internalLevel) const;  // returns the number of the first level with this file, counted from 1
    std::string ValidateSettings() const;
};
