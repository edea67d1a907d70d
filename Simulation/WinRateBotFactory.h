#pragma once

#include "GameMechanics/Data/LevelConfig.h"

struct WinRateBotFactory {
    // A level as somebody meets it who has just come to this place of the journey. Main thread only: it asks the settings.
    static LevelConfig CreateConfig(LevelSettingsInput level, const LevelJourneySettings& journey, int userJourneyLevel);
};
