#pragma once

#include "Settings/Economy/ShopSettings.h"

struct ShopData {
    std::vector<std::string> boughtOffers;  // the store's ids, each once
    int32_t promisedExtraCards = 0;         // by the last offer of them
    RECORD(ShopData, boughtOffers, promisedExtraCards)
};

// When a special offer had its turn.
struct SpecialOfferWrapper {
    int32_t OfferId = 0;
    SpecialOfferTheme Theme = SpecialOfferTheme::ParentsDeal;  // that it wears
    int64_t startTimestamp = 0, boughtTimestamp = 0;           // 0: never
    RECORD(SpecialOfferWrapper, OfferId, Theme, startTimestamp, boughtTimestamp)

    bool isShownInThisSession = false;  // not saved

    const SpecialOffer* Settings() const { return ShopSettings::Instance().GetSpecialOfferById(OfferId); }
    const SpecialOfferThemeSettings* ThemeSettings() const { return ShopSettings::Instance().GetSpecialOfferThemeSettings(Theme); }
    int64_t EndTimestamp() const;
    bool IsEligible() const;  // this player may have it
    bool IsExpired() const;   // also once it has been bought
    bool CanBeConsidered() const;
};

struct SpecialOffersData {
    int32_t currentOfferId = -1;  // none
    std::vector<SpecialOfferWrapper> specialOffers;
    int64_t lastRefreshTimestamp = 0;
    SpecialOfferTheme currentTheme = SpecialOfferTheme::ParentsDeal;  // of the next one
    RECORD(SpecialOffersData, currentOfferId, specialOffers, lastRefreshTimestamp, currentTheme)
};
