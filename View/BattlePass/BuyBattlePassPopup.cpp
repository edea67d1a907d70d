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

// Opens the popup that sells the Season Pass. If it is offered in a level, the player also gets extraCardAmount cards for this level.
// Elsewhere, this number is 0.
Ref<BuyBattlePassPopup> BuyBattlePassPopup::Show(int extraCardAmount) {
    if (auto openPopup = PopupManager::Instance().GetPopup<BuyBattlePassPopup>())
        return openPopup;

    bool isForSale = BattlePassModel::Instance().HasOffer();
    if (!isForSale) {  // the season has ended since the pass was offered
        constexpr auto NotAvailableTerm = "payment_product_available";
        Toast::ShowTerm(NotAvailableTerm);
        return {};
    }

    auto popup = FromTemplate<BuyBattlePassPopup>("UI/HomeScreen/BattlePass/BuyBattlePassPopup");
    popup->_extraCardAmount = extraCardAmount;
    return popup;
}

bool BuyBattlePassPopup::HasContent() const { return BattlePassModel::Instance().Settings(); }

// Shows what the Season Pass brings: a higher maximum of lives, a frame for the player's picture, and extra cards if it is sold in a level.
void BuyBattlePassPopup::OnStart() {
    auto& pass = BattlePassModel::Instance();
    _productId = pass.Settings()->productId;
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &BuyBattlePassPopup::ShowTime);
    pass.OnBoughtPass.Subscribe(*this, [this](const Rewards&) { Close(); });
    PaymentModel::Instance().OnFailed.Subscribe(*this, &BuyBattlePassPopup::OnFailedTransaction);
    ShowTime();

    auto usualLives = std::to_string(WalletModel::DefaultMaxLives);
    auto livesWithPass = std::to_string(WalletModel::DefaultMaxLives + pass.Settings()->extraLives);
    totalLivesLabel->SetText(livesWithPass);
    lifeParams->SetParameter("card_pass_lives", livesWithPass);
    lifeParams->SetParameter("max_lives", usualLives);

    auto& me = UserModel::Instance().Me;
    userProfile->SetProfile(/*isMe=*/true, me.imgId);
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

// Starts the purchase. The reason tells analytics where the player has bought the Season Pass.
void BuyBattlePassPopup::OnBuyClicked() {
    bool isExplained = TutorialModel::Instance().IsTutorialFinished(TutorialStep::BattlePassIntroduction, /*checkInFinished=*/true);
    auto reason = PaymentReason::BattlePass;
    if (!isExplained)
        reason = PaymentReason::BattlePassTutorial;
    else if (_extraCardAmount > 0)
        reason = PaymentReason::BattlePassLossOffer;

    // Show() returns false if an earlier purchase of the Season Pass is still being processed. Then keep the number of cards that was
    // promised with the earlier purchase.
    bool hasStartedPurchase = PaymentConnectionPopup::Show(_productId, reason);
    if (hasStartedPurchase)
        BattlePassModel::Instance().PromiseExtraCards(_extraCardAmount);
}

void BuyBattlePassPopup::OnFailedTransaction(const StoreTransaction& transaction) {
    if (transaction.ProductId == _productId)
        Toast::ShowTerm("failed_to_buy_battle_pass", 2, ToastPlace::Top);  // at the top, so that the toast doesn't cover the price
}
