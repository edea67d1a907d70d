#pragma once

#include "Settings/Economy/ShopSettings.h"

struct ShopData {
    std::vector<std::string> boughtOffers;  // product ids of the store, each once
    int32_t promisedExtraCards = 0;         // number of cards that the last offer of extra cards has promised
    RECORD(ShopData, boughtOffers, promisedExtraCards)
};

// The state of a special offer: when it was last shown and bought.
struct SpecialOfferWrapper {
    int32_t OfferId = 0;
    SpecialOfferTheme Theme = SpecialOfferTheme::ParentsDeal;  // the look of the offer
    int64_t startTimestamp = 0, boughtTimestamp = 0;           // 0: never
    RECORD(SpecialOfferWrapper, OfferId, Theme, startTimestamp, boughtTimestamp)

    bool isShownInThisSession = false;  // not saved

    const SpecialOffer* Settings() const { return ShopSettings::Instance().GetSpecialOfferById(OfferId); }
    const SpecialOfferThemeSettings* ThemeSettings() const { return ShopSettings::Instance().GetSpecialOfferThemeSettings(Theme); }
    int64_t EndTimestamp() const;
    bool IsEligible() const;  // whether this player may get the offer
    bool IsExpired() const;   // also true if the offer was bought
    bool CanBeConsidered() const;
};

struct SpecialOffersData {
    int32_t currentOfferId = -1;  // -1: none
    std::vector<SpecialOfferWrapper> specialOffers;
    int64_t lastRefreshTimestamp = 0;
    SpecialOfferTheme currentTheme = SpecialOfferTheme::ParentsDeal;  // the look of the next offer
    RECORD(SpecialOffersData, currentOfferId, specialOffers, lastRefreshTimestamp, currentTheme)
};
