#include "Simulation/WinRateBotFactory.h"

#include "Settings/Economy/EasyModeSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/StreakSettings.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Random/Random.h"

#include <algorithm>

// Sets up a level as the game does for a player who has just reached it and hasn't lost it yet.
LevelConfig WinRateBotFactory::CreateConfig(LevelSettingsInput level, const LevelJourneySettings& journey, int userJourneyLevel,
                                            BroughtGift gift) {
    LevelConfig config;
    config.LevelSettings = std::move(level);
    config.LevelJourneySettings = journey;

    auto& stats = config.LevelProgressionStats;
    stats.UserJourneyLevel = userJourneyLevel;
    stats.NumberOfRiggedCards =
        EasyModeSettings::Instance().GetNumberOfRiggedCards(userJourneyLevel, journey.UserDifficulty, /*numberOfTries=*/0);

    config.MomsGiftLevelStarter = gift.CreateStarter();
    config.LevelLiveEvents.EnabledSuperCopter = gift.superCopterEnabled;
    config.LevelStreakSettings = StreakSettings::Instance().CreateForLevel(userJourneyLevel, config.LevelSettings.Board);

    // In the first levels, three of the extra cards that a player buys first match the table.
    if (userJourneyLevel < 100) {
        FreeRandom random(1);
        config.LevelWallet.FirstBuyRig = BuyCardsRig::CreateRig(3, EconomySettings::Instance().ExtraMovesCardCount, random);
    }
    return config;
}

BotInput WinRateBotFactory::CreateInput(int userJourneyLevel, const LevelSettingsBoard& board) {
    BotInput input;
    input.maxBranches = 150;
    input.StreakSettings = StreakSettings::Instance().CreateForLevel(userJourneyLevel, board);
    input.PropellerHelper = GameplaySettings::Instance().CreatePropellerHelper();
    return input;
}
