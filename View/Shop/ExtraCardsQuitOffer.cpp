#include "View/Shop/ExtraCardsQuitOffer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Shop/ShopModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"
#include "View/Shop/ExtraCardsOfferRenderer.h"

COMPONENT(ExtraCardsQuitOffer, QuitLevelOffer)

// Before the player gives up the level, offers extra cards for real money. Returns false if there is no such offer.
bool ExtraCardsQuitOffer::Show(LevelViewController& level) {
    auto* offer = ShopModel::Instance().GetExtraCardOffer();
    if (!offer)
        return false;

    _level = level;
    int amount = level.SolitaireEngine().StockController.PaidCardAddition();
    ShopModel::Instance().PromiseExtraCards(amount);  // the next purchase gives as many cards as shown here
    Object().Get<ExtraCardsOfferRenderer>()->Initialize(*offer, amount, PaymentReason::QuitLevel);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &ExtraCardsQuitOffer::OnPaymentSuccess);
    return true;
}

// The player has bought the extra cards: closes the popup and adds them to the stock. If the level has ended meanwhile, the home screen
// shows what the player has got for the money.
void ExtraCardsQuitOffer::OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    auto* boughtItem = ShopSettings::Instance().FindItem(transaction.ProductId);
    bool isExtraCards = dynamic_cast<const ExtraCardsOffer*>(boughtItem) != nullptr;
    if (!isExtraCards || _level->IsSettled())
        return;

    PaymentModel::Instance().MarkSeen();  // the player sees the cards here, so the home screen needn't show this purchase
    auto stock = _level->stockViewController;
    Object().FindInAncestors<QuitLevelPopup>()->Close();
    stock->AddPurchasedCards(rewards);
}
