#include "View/Shop/ExtraCardsQuitOffer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Shop/ShopModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"
#include "View/Shop/ExtraCardsOfferRenderer.h"

COMPONENT(ExtraCardsQuitOffer, QuitLevelOffer)

bool ExtraCardsQuitOffer::Show(LevelViewController& level) {
    auto* offer = ShopModel::Instance().GetExtraCardOffer();
    if (!offer)
        return false;

    _level = level;
    int amount = level.SolitaireEngine().StockController.PaidCardAddition();
    ShopModel::Instance().PromiseExtraCards(amount);
    Object().Get<ExtraCardsOfferRenderer>()->Initialize(*offer, amount, PaymentReason::QuitLevel);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &ExtraCardsQuitOffer::OnPaymentSuccess);
    return true;
}

void ExtraCardsQuitOffer::OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    auto* boughtItem = ShopSettings::Instance().FindItem(transaction.ProductId);
    bool isExtraCards = dynamic_cast<const ExtraCardsOffer*>(boughtItem) != nullptr;
    if (!isExtraCards || _level->IsSettled())
        return;

    PaymentModel::Instance().MarkSeen();
    auto stock = _level->stockViewController;
    Object().FindInAncestors<QuitLevelPopup>()->Close();
    stock->AddPurchasedCards(rewards);
}
