#include "Settings/Economy/UserJourneySettings.h"

#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Log.h"

#include <algorithm>

bool UserJourneySettings::IsIntroductionLevel(int level) const {
    return std::any_of(introductionLevelsRanges.begin(), introductionLevelsRanges.end(),
                       [=](auto& range) { return range.From <= level && level <= range.To; });
}

std::optional<int> UserJourneySettings::FindPlaceOf(int internalLevel) const {
    auto& all = levelJourneySettingsList;
    auto step = std::find_if(all.begin(), all.end(), [=](auto& one) { return one.InternalLevel == internalLevel; });
    return step == all.end() ? std::nullopt : std::optional(static_cast<int>(step - all.begin()) + 1);
}

std::string UserJourneySettings::ValidateSettings() const {
    if (levelJourneySettingsList.empty())
        return "The journey has no levels!";
    for (auto& step : levelJourneySettingsList)
        if (!LevelSettingsLoader::Exists(step.InternalLevel))
            return Compose("The journey leads to level ", step.InternalLevel, ", but there is none!");
    return {};
}
