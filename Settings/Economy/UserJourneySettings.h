#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Services/Bundles/DataAssetSettings.h"

#include <optional>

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
    std::optional<int> FindPlaceOf(int internalLevel) const;  // where this level file is first played
    std::string ValidateSettings() const;
};
