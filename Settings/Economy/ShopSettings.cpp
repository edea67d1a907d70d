#include "Settings/Economy/ShopSettings.h"

#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

#include <algorithm>

static Reward* Find(Rewards& rewards, RewardType type) {
    auto found = std::find_if(rewards.begin(), rewards.end(), [&](auto& reward) { return reward.RewardType == type; });
    return found == rewards.end() ? nullptr : &*found;
}

void GoldPack::ApplyFirstBuy(Rewards& rewards) const {
    if (auto* coins = Find(rewards, RewardType::Coins))
        coins->Amount += FirstBuyAmount;
}

void GoldPack::OnPurchase() const { AnalyticsTracker::LogEvent("PurchaseGoldPack", {{"amount", Amount}, {"productId", ProductId}}); }

void SkipItPack::OnPurchase() const { AnalyticsTracker::LogEvent("PurchaseSkipItPack", {{"productId", ProductId}}); }

Rewards ShopOffer::CalculateRewards() const {
    Rewards rewards;
    for (auto* part : {&mainReward, &itemsRewards, &unlimitedRewards, &unlimitedRewards2})
        rewards.insert(rewards.end(), part->begin(), part->end());
    return rewards;
}

// Adds the bonus for a player's first purchase. If the offer already contains such a reward, increases its amount.
void ShopOffer::ApplyFirstBuy(Rewards& rewards) const {
    if (!enabledFirstBuy)
        return;
    if (auto* same = Find(rewards, firstBuyReward.RewardType))
        same->Amount += firstBuyReward.Amount;
    else
        rewards.push_back(firstBuyReward);
}

void ShopOffer::OnPurchase() const { AnalyticsTracker::LogEvent("BoughtShopOffer", {{"productId", ProductId}}); }

// Finds what the player has bought by the id of the product in the device's store. Returns null if nothing has this id.
const GamePurchaseItem* ShopSettings::FindItem(std::string_view productId) const {
    const GamePurchaseItem* found = nullptr;
    auto search = [&](auto& items) {
        for (auto& item : items)
            if (!found && item.ProductId == productId)
                found = &item;
    };

    search(Offers);
    search(specialOffers);
    search(ExtraCardsOffers);
    search(moreLivesOffers);
    search(GoldPacks);
    search(SkipItPacks);
    return found;
}

const SpecialOffer* ShopSettings::GetSpecialOfferById(int32_t id) const {
    auto found = std::find_if(specialOffers.begin(), specialOffers.end(), [&](auto& offer) { return offer.id == id; });
    return found == specialOffers.end() ? nullptr : &*found;
}

const SpecialOfferThemeSettings* ShopSettings::GetSpecialOfferThemeSettings(SpecialOfferTheme theme) const {
    auto found =
        std::find_if(SpecialOfferThemes.begin(), SpecialOfferThemes.end(), [&](auto& settings) { return settings.Theme == theme; });
    return found == SpecialOfferThemes.end() ? nullptr : &*found;
}

// Checks that every purchase brings a reward and that every offer has what the shop needs to draw it.
std::string ShopSettings::ValidateSettings() const {
    std::string fault;
    auto check = [&](auto& items) {
        for (auto& item : items) {
            auto rewards = item.CalculateRewards();
            if (item.ProductId.empty())
                fault = "Something in the shop has no product!";
            else if (rewards.empty() || std::any_of(rewards.begin(), rewards.end(), [](auto& reward) { return !reward.IsValid(); }))
                fault = Compose("\"", item.ProductId, "\" must bring something!");
        }
    };

    check(Offers);
    check(specialOffers);
    check(moreLivesOffers);
    check(GoldPacks);
    check(SkipItPacks);

    for (auto* offers : {&Offers, &moreLivesOffers})
        for (auto& offer : *offers)
            if (offer.mainReward.empty())
                fault = Compose("\"", offer.ProductId, "\" has no main reward!");
    if (!specialOffers.empty() && SpecialOfferThemes.empty())
        fault = "Special offers need a theme!";
    return fault;
}
