#include "Allowance.h"

#include "DailyPlayer.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Features/Shop/ShopModel.h"
#include "Features/Shop/SpecialOffersModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Settings/Economy/EconomySettings.h"

void Allowance::BeginDay() {
    _videosLeft = _habits.videosADay;
    _dollarsLeft += _habits.dollarsAWeek / 7;
}

bool Allowance::CanSpare(int64_t coins) const {
    return WalletModel::Instance().Coins() >= coins + 2 * EconomySettings::Instance().ExtraMovesPrice;
}

bool Allowance::WatchVideo(VideoAdsPlacement placement) {
    auto& ads = VideoAdsModel::Instance();
    if (_videosLeft <= 0 || !ads.CanUseVideoAd(placement))
        return false;
    --_videosLeft;
    ++videos;
    ads.OnVideoAdRewarded(placement);
    return true;
}

bool Allowance::Buy(std::string_view productId, const StoreOrder& order) {
    auto& payments = PaymentModel::Instance();
    auto* product = payments.GetByProductId(productId);
    if (!product || product->BaseValueInDollars > _dollarsLeft)
        return false;
    _dollarsLeft -= product->BaseValueInDollars;
    dollars += product->BaseValueInDollars;
    TestStore::Instance().AddAnswer(order);
    payments.BuyProduct(*product, PaymentReason::ShopDefault);
    constexpr int Patience = 100;
    for (int i = 0; i == 0 || (i < Patience && !TestStore::Instance().FindUnfinished().empty()); ++i)
        _device.Frame();
    return true;
}

bool Allowance::BuyBestOffer() {
    if (_habits.dollarsAWeek <= 0)
        return false;
    std::vector<std::string> offered;
    if (auto& pig = PiggyBankModel::Instance(); pig.IsActive() && pig.State()->IsPiggyBankFull())
        offered.push_back(pig.State()->CurrentLevelProductId());
    if (auto* special = SpecialOffersModel::Instance().ActiveOffer())
        offered.push_back(special->Settings()->ProductId);
    for (auto& offer : ShopSettings::Instance().Offers)
        if (ShopModel::Instance().IsAvailable(offer))
            offered.push_back(offer.ProductId);
    for (auto& pack : ShopSettings::Instance().GoldPacks)
        offered.push_back(pack.ProductId);
    std::string best;
    double most = 0;
    for (auto& id : offered) {
        auto* product = PaymentModel::Instance().GetByProductId(id);
        auto promise = PaymentResolverManager::FindPromise(id);
        if (!product || !promise || product->BaseValueInDollars > _dollarsLeft)
            continue;
        double worth = 0;
        for (auto& reward : promise->rewards)
            worth += static_cast<double>(EconomySettings::Instance().GetValueInCost(reward));
        if (worth / product->BaseValueInDollars > most) {
            most = worth / product->BaseValueInDollars;
            best = id;
        }
    }
    return !best.empty() && Buy(best);
}
