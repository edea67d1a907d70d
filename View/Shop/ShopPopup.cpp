#include "View/Shop/ShopPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Features/Shop/ShopModel.h"
#include "Features/Shop/SpecialOffersModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Model/User/UserModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Audio/AudioManager.h"
#include "View/Home/ApplicationHeader.h"
#include "View/Home/MainScreenController.h"
#include "View/Level/LevelViewController.h"
#include "View/PiggyBank/PiggyBankRewardPopup.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Shop/DailyCoinRenderer.h"
#include "View/Shop/ShopBattlePassRenderer.h"
#include "View/Shop/ShopOfferRenderer.h"
#include "View/Shop/ShopPackRenderer.h"
#include "View/Shop/ShopPiggyBankRenderer.h"

#include <algorithm>

COMPONENT(ShopPopup, Popup, header, titleLabel, moreOffers, productList, productHolder, productGroup, battlePassTemplate,
          dailyCoinsTemplate, specialOfferTemplate, piggyBankTemplate, offerTemplate, coinsTemplate, skipsTemplate, OnMoreOffersClicked)

Ref<ShopPopup> ShopPopup::Show(PaymentReason paymentReason, ShopItemFocus focus, Ref<LevelViewController> levelViewController) {
    if (auto openPopup = PopupManager::Instance().GetPopup<ShopPopup>())
        return openPopup;

    auto popup = FromTemplate<ShopPopup>("UI/Popup/Shop/ShopPopup");
    popup->_paymentReason = paymentReason;
    popup->_focus = focus;
    popup->_levelViewController = levelViewController;
    return popup;
}

// Hides the screen behind the shop, and follows everything that can change its products.
void ShopPopup::OnStart() {
    AudioManager::Instance().PlaySfx("shop_popup_open");
    ShopModel::Instance().OnProductBought.Subscribe(*this, &ShopPopup::OnProductBought);
    BattlePassModel::Instance().OnBoughtPass.Subscribe(*this, &ShopPopup::OnBoughtPass);
    PiggyBankModel::Instance().OnPiggyBankLevelBought.Subscribe(*this, &ShopPopup::OnPigBought);
    PaymentModel::Instance().StoreInitialized.Subscribe(*this, &ShopPopup::ShowProducts);
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &ShopPopup::RemoveOldOffers);

    if (auto home = MainScreenController::Instance)
        home->BlockInput();  // also hides it
    header->lifeButton->Object().SetActive(false);  // the title is in its place, until the player buys lives
    ShowProducts();
}

void ShopPopup::OnClose() {
    if (auto home = MainScreenController::Instance)
        home->UnblockInput();
}

// ---- Products

// Shows the short list, or all products after a tap on "More offers".
void ShopPopup::ShowProducts() {
    for (auto& row : productHolder->Object().Children())
        if (row != moreOffers)
            row->Destroy();
    moreOffers->SetActive(!_showsAll);
    productList->SetOffset(0);

    if (_showsAll)
        ShowAllProducts();
    else
        ShowBasicProducts();
    moreOffers->MoveToFront();  // makes it the last child, so that the button is below all products

    _slideIn.Stop();
    _slideIn = StartRoutine(SlideIn());
}

// Shows a short list: the best offers, some coins and skip-its. In a level, leaves out what doesn't help there. Free coins are at the top
// for players who have never paid, if they don't need to watch a video for them; otherwise they are at the end.
void ShopPopup::ShowBasicProducts() {
    constexpr int MaxOffers = 2;
    int shownOffers = 0;
    bool isInLevel = IsInLevelShop();

    bool hasBattlePass = AddBattlePass();
    if (hasBattlePass)
        ++shownOffers;

    auto& dailyCoins = DailyCoinsModel::Instance();
    bool hasFreeCoins = dailyCoins.IsEnabled() && dailyCoins.CanClaim() && !dailyCoins.ShouldWatchAd();
    bool beginsWithFreeCoins = hasFreeCoins && !isInLevel && !UserModel::Instance().IsPayer();
    if (beginsWithFreeCoins)
        AddDailyCoins();

    auto* specialOffer = SpecialOffersModel::Instance().ActiveOffer();
    // In a level, only show a special offer if it is for players who have never paid.
    if (specialOffer && (!isInLevel || specialOffer->Settings()->userSegment == UserSegment::NonPayer)) {
        AddSpecialOffer();
        ++shownOffers;
    }

    if (PiggyBankModel::Instance().CanShowPiggyBankInShop(isInLevel)) {
        // For the piggy bank, analytics only distinguishes whether the shop is open in a level.
        AddRow<ShopPiggyBankRenderer>(piggyBankTemplate)->Initialize(isInLevel ? PaymentReason::InLevelShop : PaymentReason::ShopDefault);
        ++shownOffers;
    }

    for (auto& offer : ShopSettings::Instance().Offers) {
        if (shownOffers >= MaxOffers)
            break;
        if (!ShopModel::Instance().IsAvailable(offer))
            continue;
        AddRow<ShopOfferRenderer>(offerTemplate)->Initialize(offer, _paymentReason, shownOffers);
        ++shownOffers;
    }

    AddCoins(/*isBasic=*/true);
    if (!isInLevel)
        AddSkipIts();
    if (!beginsWithFreeCoins && (dailyCoins.CanClaim() || !isInLevel))
        AddDailyCoins();  // does nothing if they aren't enabled
}

// Shows everything that the shop sells, after a tap on "More offers".
void ShopPopup::ShowAllProducts() {
    AddBattlePass();
    if (SpecialOffersModel::Instance().ActiveOffer())
        AddSpecialOffer();

    int index = 0;
    for (auto& offer : ShopSettings::Instance().Offers) {
        if (ShopModel::Instance().IsAvailable(offer))
            AddRow<ShopOfferRenderer>(offerTemplate)->Initialize(offer, _paymentReason, index);
        ++index;
    }

    AddCoins(/*isBasic=*/false);
    AddSkipIts();
    AddDailyCoins();
}

template <class Row>
Ref<Row> ShopPopup::AddRow(const TemplateRef& row) {
    return SceneObject::FromTemplate(row, productHolder->Object())->template Get<Row>();
}

bool ShopPopup::AddBattlePass() {
    if (!BattlePassModel::Instance().HasOffer())
        return false;
    AddRow<ShopBattlePassRenderer>(battlePassTemplate)->Initialize(_levelViewController);
    return true;
}

void ShopPopup::AddDailyCoins() {
    if (DailyCoinsModel::Instance().IsEnabled())
        AddRow<DailyCoinRenderer>(dailyCoinsTemplate)->Initialize(header);
}

void ShopPopup::AddSpecialOffer() {
    AddRow<ShopOfferRenderer>(specialOfferTemplate)->Initialize(*SpecialOffersModel::Instance().ActiveOffer(), _paymentReason, 0);
}

void ShopPopup::AddCoins(bool isBasic) {
    bool hasHeading = !isBasic || !IsInLevelShop();
    AddRow<ShopPacksHolder>(coinsTemplate)->ShowCoins(isBasic, hasHeading, _paymentReason);
}

void ShopPopup::AddSkipIts() {
    auto packs = AddRow<ShopPacksHolder>(skipsTemplate);
    packs->ShowSkipIts(_paymentReason);
    _skipIts = packs->Object();
}

void ShopPopup::OnMoreOffersClicked() {
    _showsAll = true;
    ShowProducts();
}

// Slides in the rows from the right, one after the other. Waits a moment before, because the list must have its height first.
Routine ShopPopup::SlideIn() {
    productGroup->alpha = 0;
    Finally showRowsInPlace([this] {
        if (productHolder)
            productHolder->SetEnabled(true);
        if (productGroup)
            productGroup->alpha = 1;
    });
    co_await Seconds(0.1);

    bool shouldScrollToSkipIts = _focus == ShopItemFocus::SkipIt;
    _focus = ShopItemFocus::None;
    if (shouldScrollToSkipIts && _skipIts)
        productList->FocusOn(_skipIts);

    productGroup->alpha = 1;
    productHolder->SetEnabled(false);  // the layout would move the rows back at once

    constexpr float SecondsBetweenRows = 0.05f, SlideSeconds = 0.4f;
    float delay = SecondsBetweenRows;
    for (auto& row : productHolder->Object().Children()) {
        auto finalPosition = row->LocalPosition();
        row->SetLocalPosition(finalPosition + Vector3{PopupWidth() * 1.5f, 0, 0});
        Tween::LocalMove(row, finalPosition, SlideSeconds).Delay(delay).Ease(Ease::OutSine);
        delay += SecondsBetweenRows;
    }
    co_await Seconds(delay + SlideSeconds);
}

// ---- Purchases

// Shows what the player has bought, and lets it fly to the counters of the shop.
void ShopPopup::OnProductBought(const GamePurchaseItem& item, const Rewards& rewards) {
    PaymentModel::Instance().MarkSeen();  // otherwise the home screen would show this purchase again

    // If the product contains lives, show their counter instead of the title.
    bool hasLives = std::any_of(rewards.begin(), rewards.end(), [](auto& reward) {
        return reward.RewardType == RewardType::Lives || reward.RewardType == RewardType::LivesUnlimited;
    });
    titleLabel->SetActive(!hasLives);
    header->lifeButton->Object().SetActive(hasLives);

    RewardsPopup::Show(rewards, header, {.term = item.GetTitle(), .animate = false, .flyToPlayButton = false});
    AnalyticsTracker::LogEvent("BuyFromShop", {{"fromMoreOffers", _showsAll}});
}

void ShopPopup::OnBoughtPass(const Rewards&) {
    for (auto& row : productHolder->Object().FindAllInSubtree<ShopBattlePassRenderer>())
        row->Object().Destroy();
}

void ShopPopup::OnPigBought(const PiggyBankLevel& pig) {
    for (auto& row : productHolder->Object().FindAllInSubtree<ShopPiggyBankRenderer>())
        row->Object().Destroy();
    PiggyBankRewardPopup::Show(pig, header);
}

// Removes offers that the player can't buy any more: because the time is up, because they were bought and are sold only once, or because
// they are only for players who have never paid.
void ShopPopup::RemoveOldOffers() {
    for (auto& offer : productHolder->Object().FindAllInSubtree<ShopOfferRenderer>())
        if (!offer->IsAvailable())
            offer->Object().Destroy();
}
