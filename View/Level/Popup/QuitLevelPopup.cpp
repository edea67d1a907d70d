#include "View/Level/Popup/QuitLevelPopup.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Shop/ShopModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Audio/AudioManager.h"
#include "View/Common/ShopUtil.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopupMessageHolder.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"
#include "View/Shop/ExtraCardsOfferRenderer.h"

COMPONENT(QuitLevelPopup, Popup, popupSkinController, holders, btnPlayOn, playOnButtonCoinsIcon, playOnButtonExtraMovesIcon,
          playOnPriceText, extraCardsOffer, offersHolder, slidesIn, roomForOffers, quitHolderDelay, quitHolderMainDuration,
          quitHolderYOffset, quitHolderPopDuration, OnQuitClicked, OnBtnCloseClicked, OnPlayOnClicked)

Ref<QuitLevelPopup> QuitLevelPopup::Show(LevelViewController& levelViewController, QuitReason quitReason) {
    auto path = quitReason == QuitReason::RegularEndGame ? "UI/Popup/Level/NoMoreMovesPopup" : "UI/Popup/Level/QuitLevelPopup";
    auto popup = FromTemplate<QuitLevelPopup>(path);
    popup->_levelViewController = levelViewController;
    popup->_quitReason = quitReason;
    popup->Initialize();
    return popup;
}

void QuitLevelPopup::Initialize() {
    auto& level = _levelViewController->LevelConfig();
    popupSkinController->UpdateAll(level.LevelJourneySettings.UserDifficulty, level.LevelLiveEvents.IsSolitaireLeague);
    for (auto& holder : holders)
        holder->Object().SetActive(false);
    if (btnPlayOn) {
        WalletModel::Instance().WalletUpdated.Subscribe(*this, &QuitLevelPopup::UpdatePlayOnButton);
        UpdatePlayOnButton();
    }
    if (offersHolder)
        OfferExtraCards();
}

void QuitLevelPopup::OnStart() {
    ForwardToNext();
    if (!slidesIn)
        return;
    float height = World::Get().ScreenSize().y;
    SlideIn(*mainHolder, height);
    if (offersHolder)
        SlideIn(*offersHolder, -2 * height);  // it is part of what comes from above
}

void QuitLevelPopup::OfferExtraCards() {
    auto& shop = ShopModel::Instance();
    auto* offer = shop.GetExtraCardOffer();
    offersHolder->SetActive(offer != nullptr);
    if (!offer)
        return;
    int amount = _levelViewController->SolitaireEngine().StockController.PaidCardAddition();
    shop.PromiseExtraCards(amount);
    extraCardsOffer->Initialize(*offer, amount, PaymentReason::QuitLevel);
    mainHolder->SetLocalPosition(mainHolder->LocalPosition() + Vector3{0, roomForOffers, 0});
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &QuitLevelPopup::OnPaymentSuccess);
}

// They have come as packs, which last should anything happen now. Here they go into the deck at once.
void QuitLevelPopup::OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    bool isOffer = dynamic_cast<const ExtraCardsOffer*>(ShopSettings::Instance().FindItem(transaction.ProductId));
    if (!isOffer || _levelViewController->IsSettled())
        return;
    PaymentModel::Instance().MarkSeen();
    for (auto& reward : rewards)
        if (reward.RewardType == RewardType::ExtraCard) {
            WalletModel::Instance().AddExtraMoves(-reward.Amount);
            CurrencyAnalyticsUtil::TrackCurrencyChange(RewardType::ExtraCard, -reward.Amount, 0, RewardSource::InLevel);
        }
    auto& stock = _levelViewController->SolitaireEngine().StockController;
    int amount = stock.PaidCardAddition();
    auto cards = stock.BuyCards(amount, amount / 2, true, CardsSource::ExtraCardsOffer, false);
    auto view = _levelViewController->stockViewController;
    Close();
    view->OnBoughtCards(cards);
}

void QuitLevelPopup::UpdatePlayOnButton() {
    bool isPaid = WalletModel::Instance().Wallet().ExtraMoves.Amount <= 0;
    int64_t price = isPaid ? _levelViewController->SolitaireEngine().StockController.ExtraMovesPrice() : 1;
    playOnPriceText->SetText(ShopUtil::GetCoinAmountLabel(price));
    playOnButtonCoinsIcon->SetActive(isPaid);
    playOnButtonExtraMovesIcon->SetActive(!isPaid);
}

void QuitLevelPopup::SlideIn(SceneObject& holder, float way) {
    auto place = holder.LocalPosition();
    holder.SetLocalPosition(place + Vector3{0, way, 0});
    auto slide = Tween::Sequence();
    slide.Append(Tween::LocalMove(holder, place + Vector3{0, way > 0 ? quitHolderYOffset : -quitHolderYOffset, 0}, quitHolderMainDuration)
                     .Delay(quitHolderDelay));
    slide.Append(Tween::LocalMove(holder, place, quitHolderPopDuration));
}

bool QuitLevelPopup::ForwardToNext() {
    int count = static_cast<int>(holders.size());
    while (++_index < count)
        if (holders[_index]->ShouldShow(*_levelViewController, _quitReason)) {
            for (auto& holder : holders)
                holder->Object().SetActive(false);
            holders[_index]->Object().SetActive(true);
            holders[_index]->Show(*_levelViewController);
            return true;
        }
    return false;
}

// A level is settled once. Whoever has cleared the table has won, also while the last card flies.
void QuitLevelPopup::GiveUp() {
    auto level = _levelViewController;
    if (level->IsSettled() || level->SolitaireEngine().GetEndResult().LevelCurrentState != LevelCurrentState::Continue)
        return Close();
    level->QuitLevel(_quitReason);
    PopupManager::Instance().RemoveAllPopups();
    AudioManager::Instance().StopMusic();
    AudioManager::Instance().PlaySfx("Level/lose_jingle");
    StartLevelPopup::Show(level, {});
}

void QuitLevelPopup::OnQuitClicked() {
    if (!ForwardToNext())
        GiveUp();
}

// With an empty deck nothing else is left to do.
void QuitLevelPopup::OnBtnCloseClicked() {
    if (_quitReason == QuitReason::RegularEndGame)
        OnQuitClicked();
    else
        Close();
}

void QuitLevelPopup::OnPlayOnClicked() {
    auto stock = _levelViewController->stockViewController;
    if (stock->CanPayMoves())
        Close();
    stock->OnClickBuyMoves(BuyMovesButton::PlayOn);
}
