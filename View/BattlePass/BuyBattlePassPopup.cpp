#include "View/BattlePass/BuyBattlePassPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Payments/PaymentConnectionPopup.h"

COMPONENT(BuyBattlePassPopup, Popup, lifeParams, buyExtraAmount, buyExtraCardsAmount, timeLabel, totalLivesLabel, priceLabel, username,
          buyButton, buyExtraCardHolder, userProfile, OnBuyClicked)

Ref<BuyBattlePassPopup> BuyBattlePassPopup::Show(int extraCardAmount) {
    if (auto open = PopupManager::Instance().GetPopup<BuyBattlePassPopup>())
        return open;
    if (!BattlePassModel::Instance().HasOffer()) {
        Toast::ShowTerm("payment_product_available");  // the season has ended since the pass was offered
        return {};
    }
    auto popup = FromTemplate<BuyBattlePassPopup>("UI/HomeScreen/BattlePass/BuyBattlePassPopup");
    popup->_extraCardAmount = extraCardAmount;
    return popup;
}

bool BuyBattlePassPopup::HasContent() const { return BattlePassModel::Instance().Settings(); }

void BuyBattlePassPopup::OnStart() {
    auto& pass = BattlePassModel::Instance();
    _productId = pass.Settings()->productId;
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &BuyBattlePassPopup::ShowTime);
    pass.OnBoughtPass.Subscribe(*this, [this](const Rewards&) { Close(); });
    PaymentModel::Instance().OnFailed.Subscribe(*this, &BuyBattlePassPopup::OnFailedTransaction);
    ShowTime();

    auto usual = std::to_string(WalletModel::DefaultMaxLives);
    auto total = std::to_string(WalletModel::DefaultMaxLives + pass.Settings()->extraLives);
    totalLivesLabel->SetText(total);
    lifeParams->SetParameter("card_pass_lives", total);
    lifeParams->SetParameter("max_lives", usual);
    auto& me = UserModel::Instance().Me;
    userProfile->SetProfile(true, me.imgId);
    userProfile->SetFrame(User::BattlePassFrame);
    userProfile->EnabledClicks = false;
    username->SetParameter("name", me.username);
    buyExtraCardHolder->SetActive(_extraCardAmount > 0);
    buyExtraCardsAmount->SetText(Compose("x", _extraCardAmount));
    buyExtraAmount->SetParameter("moves", std::to_string(_extraCardAmount));
}

void BuyBattlePassPopup::ShowTime() {
    timeLabel->SetText(GetEventTimeLabel(BattlePassModel::Instance().EndTimestamp()));
    priceLabel->SetText(ShopUtil::GetPriceLabel(_productId));
}

void BuyBattlePassPopup::OnBuyClicked() {
    bool isExplained = TutorialModel::Instance().IsTutorialFinished(TutorialStep::BattlePassIntroduction, true);
    auto reason = !isExplained           ? PaymentReason::BattlePassTutorial
                  : _extraCardAmount > 0 ? PaymentReason::BattlePassLossOffer
                                         : PaymentReason::BattlePass;
    // Show() returns false if an earlier purchase of the Season Pass is still being processed. Then keep the number of cards that was
    // promised with the earlier purchase.
    if (PaymentConnectionPopup::Show(_productId, reason))
        BattlePassModel::Instance().PromiseExtraCards(_extraCardAmount);
}

void BuyBattlePassPopup::OnFailedTransaction(const StoreTransaction& transaction) {
    if (transaction.ProductId == _productId)
        Toast::ShowTerm("failed_to_buy_battle_pass", 2, ToastPlace::Top);  // at the top, so that the toast doesn't cover the price
}
