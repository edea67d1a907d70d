#pragma once

#include "Simulation/BotSettings.h"

struct WinRateBotFactory {
    // Returns the configuration of a level for a player who has just reached this place of the journey. Call it only in the main
    // thread, because it reads the settings.
    static LevelConfig CreateConfig(LevelSettingsInput level, const LevelJourneySettings& journey, int userJourneyLevel,
                                    BroughtGift gift = {});
    // Returns the input for a solver, with the streaks that a player has at this place of the journey. Call it only
    // in the main thread, too.
    static BotInput CreateInput(int userJourneyLevel, const LevelSettingsBoard& board);
};
