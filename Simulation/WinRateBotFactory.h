#pragma once

#include "Simulation/BotSettings.h"

struct WinRateBotFactory {
    // Returns a level as a player meets it on reaching this place of the journey. Main thread only, because it reads the settings.
    static LevelConfig CreateConfig(LevelSettingsInput level, const LevelJourneySettings& journey, int userJourneyLevel,
                                    BroughtGift gift = {});
    // Returns the input for a solver, with the streaks that this player has. Main thread only, too.
    static BotInput CreateInput(int userJourneyLevel, const LevelSettingsBoard& board);
};
