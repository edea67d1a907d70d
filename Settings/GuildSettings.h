#pragma once

#include "Services/Bundles/DataAssetSettings.h"

struct GuildSettings : DataAssetSettings<GuildSettings> {
    int32_t donationRequestTimeoutInHours = 4;  // between two requests for lives
    int32_t coinsPerDonation = 5;               // paid to the player who gives a life
    int32_t maxFreeLivesDonationLimit = 10;     // players who have more uncollected lives than this can't ask for another one
    int32_t battlePassGiftCoins = 50;
    int32_t creationPrice = 100;
    RECORD(GuildSettings, donationRequestTimeoutInHours, coinsPerDonation, maxFreeLivesDonationLimit, battlePassGiftCoins, creationPrice)
};
