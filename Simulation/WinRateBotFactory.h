#pragma once

#include "Simulation/BotSettings.h"

struct WinRateBotFactory {
    // A level as somebody meets it who has just come to this place of the journey. Main thread only: it asks the settings.
    static LevelConfig CreateConfig(LevelSettingsInput level, const LevelJourneySettings& journey, int userJourneyLevel,
                                    BroughtGift gift = {});
    // With the streaks that this player has. Main thread only, too.
    static BotInput CreateInput(int userJourneyLevel, const LevelSettingsBoard& board);
};
