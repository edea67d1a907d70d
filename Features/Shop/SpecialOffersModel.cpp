#include "Features/Shop/SpecialOffersModel.h"

#include "Features/Shop/ShopModel.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/User/UserModel.h"
#include "Model/UserDataOrder.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <tuple>

int64_t SpecialOfferWrapper::EndTimestamp() const { return startTimestamp + (Settings() ? Settings()->DurationMillis() : 0); }

bool SpecialOfferWrapper::IsEligible() const {
    auto* settings = Settings();
    if (!settings || ProgressionModel::Instance().WonLevels() < settings->unlockLevel)
        return false;

    bool isSoldOut = settings->buyOnlyOnce && boughtTimestamp != 0;
    return !isSoldOut && ShopModel::IsValidUserSegment(*settings);
}

// An offer that starts in the future was started while the clock was wrong. It counts as expired.
bool SpecialOfferWrapper::IsExpired() const {
    int64_t now = GameTime::UtcNowTimestamp();
    bool isBought = boughtTimestamp != 0 && boughtTimestamp >= startTimestamp;
    return isBought || startTimestamp > now || EndTimestamp() < now;
}

// Returns whether this can be the next special offer: it was never shown, or it was shown long ago and may come back.
bool SpecialOfferWrapper::CanBeConsidered() const {
    if (!IsEligible())
        return false;

    bool wasNeverShown = startTimestamp == 0;
    if (wasNeverShown)
        return true;
    int64_t reintroductionTime = EndTimestamp() + Settings()->reintroductionInDays * Millis::Day;
    return Settings()->canReintroduce && reintroductionTime < GameTime::UtcNowTimestamp();
}

SpecialOfferWrapper* SpecialOffersModel::GetSpecialOfferWrapper(int32_t offerId) const {
    auto& offers = Data<SpecialOffersData>().specialOffers;
    auto found = std::find_if(offers.begin(), offers.end(), [&](auto& offer) { return offer.OfferId == offerId; });
    return found == offers.end() ? nullptr : &*found;
}

const SpecialOfferWrapper* SpecialOffersModel::ActiveOffer() const {
    auto* current = GetSpecialOfferWrapper(Data<SpecialOffersData>().currentOfferId);
    return current && current->IsEligible() && !current->IsExpired() ? current : nullptr;
}

bool SpecialOffersModel::CanShow() const {
    auto* offer = ActiveOffer();
    return offer && !offer->isShownInThisSession;
}

void SpecialOffersModel::OnShown() {
    if (auto* offer = GetSpecialOfferWrapper(Data<SpecialOffersData>().currentOfferId))
        offer->isShownInThisSession = true;
}

void SpecialOffersModel::OnBought(const SpecialOffer& offer) {
    if (auto* wrapper = GetSpecialOfferWrapper(offer.id))
        wrapper->boughtTimestamp = GameTime::UtcNowTimestamp();
    AnalyticsTracker::LogEvent("SpecialOfferPurchase", {{"id", std::to_string(offer.id)}});
}

// The settings may have other offers than at the last login. Removes the state of old offers, and adds one for each new offer.
void SpecialOffersModel::Initialize(const LoginResponse&, UserData&) {
    auto& offers = Data<SpecialOffersData>().specialOffers;
    std::erase_if(offers, [](auto& offer) { return !offer.Settings(); });
    for (auto& settings : ShopSettings::Instance().specialOffers)
        if (!GetSpecialOfferWrapper(settings.id))
            offers.push_back({settings.id});
    PickOffer();
}

// Starts the next special offer if there is none at the moment, and if the last one began long enough ago.
void SpecialOffersModel::PickOffer() {
    auto& data = Data<SpecialOffersData>();
    int64_t now = GameTime::UtcNowTimestamp();
    int64_t refreshPeriod = UserModel::Instance().DynamicSettings.platformSettings.specialOffersRefreshInHours * Millis::Hour;
    bool isRecent = data.lastRefreshTimestamp <= now && now < data.lastRefreshTimestamp + refreshPeriod;
    if (ActiveOffer() || isRecent)
        return;

    SpecialOfferWrapper* next = nullptr;  // the offer that was never shown, or not for the longest time
    auto order = [](auto& offer) { return std::tuple(offer.startTimestamp, offer.OfferId); };
    for (auto& offer : data.specialOffers)
        if (offer.CanBeConsidered() && (!next || order(offer) < order(*next)))
            next = &offer;

    data.currentOfferId = next ? next->OfferId : -1;
    if (next) {
        data.lastRefreshTimestamp = now;
        next->startTimestamp = now;
        next->isShownInThisSession = false;
        next->Theme = data.currentTheme;
        data.currentTheme = NextTheme(data.currentTheme);
    }
    SaveState();
}

// Each special offer has another look than the one before. After the last look, the first one comes again.
SpecialOfferTheme SpecialOffersModel::NextTheme(SpecialOfferTheme theme) {
    auto& themes = ShopSettings::Instance().SpecialOfferThemes;
    auto current = std::find_if(themes.begin(), themes.end(), [&](auto& settings) { return settings.Theme == theme; });
    bool hasNext = current != themes.end() && current + 1 != themes.end();
    return hasNext ? (current + 1)->Theme : themes.front().Theme;
}

MODEL(SpecialOffersModel)
PART_OF_USER_DATA(SpecialOffersData, SpecialOffersData)
