/*
 * Answers questions about the journey by searching its lists from front to back, and checks that
 * each entry of the main list has a level file.
 */
#include "Settings/Economy/UserJourneySettings.h"

#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Log.h"

#include <algorithm>

// Both ends belong to a range: From 3, To 5 covers levels 3, 4 and 5.
bool UserJourneySettings::IsIntroductionLevel(int level) const {
    return std::any_of(introductionLevelsRanges.begin(), introductionLevelsRanges.end(),
                       [=](auto& range) { return range.From <= level && level <= range.To; });
}

std::optional<int> UserJourneySettings::FindLevelWithFile(int internalLevel) const {
    auto& levels = levelJourneySettingsList;
    auto found = std::find_if(levels.begin(), levels.end(), [=](auto& level) { return level.InternalLevel == internalLevel; });
    // The distance from the start counts from 0, so a match in the third entry gives 2 + 1 = level
    // 3.
    return found == levels.end() ? std::nullopt : std::optional(static_cast<int>(found - levels.begin()) + 1);
}

std::string UserJourneySettings::ValidateSettings() const {
    if (levelJourneySettingsList.empty())
        return "The journey has no levels!";
    for (auto& level : levelJourneySettingsList)
        if (!LevelSettingsLoader::Exists(level.InternalLevel))
            return Compose("The journey leads to level ", level.InternalLevel, ", but there is none!");
    return {};
}
