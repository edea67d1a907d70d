#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"

// Level files contain the numbers: never change one.
ENUM(LevelEffectType, int32_t, Scroll = 1, Airplane = 2)

// A rule for the whole table that a level file asks for. A level has each type at most once.
struct LevelEffectSettings {
    ::LevelEffectType LevelEffectType = static_cast<::LevelEffectType>(0);
    std::vector<AirplaneSettings> AirplaneSettingsList;  // planes that start on random runways
    RECORD(LevelEffectSettings, LevelEffectType, AirplaneSettingsList)

    std::string Validate(const LevelSettingsInput& level) const;
};
