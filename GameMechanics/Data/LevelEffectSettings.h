#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"

ENUM(LevelEffectType, int32_t, Scroll = 1, Airplane)

// A rule of a level file that acts on the whole table; each type at most once.
struct LevelEffectSettings {
    ::LevelEffectType LevelEffectType = static_cast<::LevelEffectType>(0);
    std::vector<AirplaneSettings> AirplaneSettingsList;  // placed on runways at the start
    RECORD(LevelEffectSettings, LevelEffectType, AirplaneSettingsList)

    std::string Validate(const LevelSettingsInput& level) const;
};
