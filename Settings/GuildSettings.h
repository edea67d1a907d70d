#pragma once

#include "Services/Bundles/DataAssetSettings.h"

struct GuildSettings : DataAssetSettings<GuildSettings> {
    int32_t donationRequestTimeoutInHours = 4;  // between two requests for lives
    int32_t coinsPerDonation = 5;               // for whoever gives a life
    int32_t maxFreeLivesDonationLimit = 10;     // with more lives from others nobody may ask for another
    int32_t battlePassGiftCoins = 50;
    int32_t creationPrice = 100;
    RECORD(GuildSettings, donationRequestTimeoutInHours, coinsPerDonation, maxFreeLivesDonationLimit, battlePassGiftCoins, creationPrice)
};
