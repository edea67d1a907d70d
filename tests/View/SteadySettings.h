#pragma once

#include "OwnSettings.h"
#include "Settings/Economy/BoosterSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/PowerUpSettings.h"
#include "Settings/Economy/ShopSettings.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Settings/GuildSettings.h"

// The numbers on which tests of the screen rely, whatever designers change in the real settings.
struct SteadySettings {
    SteadySettings() {
        economy->ExtraMovesCardCount = 5;  // cards for coins, and five more after five losses
        economy->ExtraMovesLoseStreakStart = economy->ExtraMovesLoseStreakAdition = 5;
        economy->ExtraMovesMaxCardsAddition = 15;
        economy->VideoAdExtraCards = 3;          // cards for a video
        economy->StockCardRewardMultiplier = 1;  // coins for the cards that are left
        for (auto& powerUp : powerUps->PowerUps)
            powerUp = {.RewardType = powerUp.RewardType, .PackAmount = 3, .Price = 1200, .UnlockLevel = 33};
        for (auto& booster : boosters->Boosters)
            booster.UnlockLevel = booster.RewardType == RewardType::TrashCan ? 16 : 36;
        for (auto& offer : shop->specialOffers) {
            offer.unlockLevel = 68;
            offer.offerDurationHours = 24;
        }
        *guilds = {};  // the prices that GuildSettings.h has
        journey->levelJourneySettingsList.at(101 - 1).UserDifficulty = LevelDifficulty::Regular;  // the next level of a LevelPlayer
    }

    OwnSettings<EconomySettings> economy;
    OwnSettings<PowerUpSettings> powerUps;
    OwnSettings<BoosterSettings> boosters;
    OwnSettings<ShopSettings> shop;
    OwnSettings<UserJourneySettings> journey;
    OwnSettings<GuildSettings> guilds;
};
