#include "View/Offers/SpecialOfferPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Features/Offers/ThreeWayOfferModel.h"
#include "Features/Shop/SpecialOffersModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Shop/ShopOfferRenderer.h"

COMPONENT(SpecialOfferPopup, Popup, offerRenderer, backgroundImage, timerLabel)
COMPONENT(SpecialOfferBtnController, TimedOfferButton, characterHolder, OnClick)

// ---- Popup

// Opens the current special offer, in the style of its theme. Returns an empty Ref if the offer is over.
Ref<SpecialOfferPopup> SpecialOfferPopup::Show(PaymentReason paymentReason) {
    auto& model = SpecialOffersModel::Instance();
    auto* offer = model.ActiveOffer();
    if (!offer)
        return {};

    auto popup = FromTemplate<SpecialOfferPopup>("UI/Popup/Shop/SpecialOfferPopup");
    popup->_offer = offer->Settings();
    popup->_endTimestamp = offer->EndTimestamp();
    popup->offerRenderer->Initialize(*offer, paymentReason, /*index=*/0);  // in a list, the animations of later offers begin later
    if (auto* theme = offer->ThemeSettings())
        popup->backgroundImage->SetSprite(theme->popupBg);
    popup->ShowTime();

    model.OnShown();
    return popup;
}

void SpecialOfferPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &SpecialOfferPopup::ShowTime);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &SpecialOfferPopup::OnBoughtSuccess);
}

void SpecialOfferPopup::ShowTime() {
    bool isOver = _endTimestamp < GameTime::UtcNowTimestamp();
    timerLabel->SetText(isOver ? Words::Translate("timer_expired") : TimeUtil::GetRemainingTimeNumberString(_endTimestamp));
}

// Shows the bought rewards, unless the shop is also open and has already shown them.
void SpecialOfferPopup::OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    if (transaction.ProductId != _offer->ProductId)
        return;

    if (!PaymentModel::Instance().IsSeen())
        RewardsPopup::Show(rewards, MainScreenController::Instance->homeScreen->header, {.term = _offer->TitleKey, .animate = false});
    PaymentModel::Instance().MarkSeen();
    Close();
}

// ---- Button

// The button shows a character that belongs to the theme of the offer.
void SpecialOfferBtnController::OnCreated() {
    TimedOfferButton::OnCreated();
    auto* offer = SpecialOffersModel::Instance().ActiveOffer();
    auto* theme = offer ? offer->ThemeSettings() : nullptr;
    if (theme)
        SceneObject::FromTemplate("UI/SpecialOffers/" + theme->iconMould, characterHolder);
}

std::optional<std::string> SpecialOfferBtnController::FindTimeLabel() const {
    auto* offer = SpecialOffersModel::Instance().ActiveOffer();
    return FormatRemainingTime(offer, offer ? offer->EndTimestamp() : 0);
}

// ---- Opening by itself

// Lets the other offers open first: for each of them that can still open, the player must finish one more level in this session.
static bool CanOpen() {
    int neededLevels = 1;
    if (ThreeWayOfferModel::Instance().CanShow())
        ++neededLevels;
    if (OnePlusOneOfferModel::Instance().CanShow())
        ++neededLevels;
    return SpecialOffersModel::Instance().CanShow() && ProgressionModel::Instance().NumberOfLevelsThisSession >= neededLevels;
}

static Routine OpenSpecialOffer(Ref<HomeScreenController> home, LevelOutcome outcome) {
    if (outcome.level)
        co_await home->OpenWhenPlayerIsFree(&CanOpen, [] { SpecialOfferPopup::Show(PaymentReason::SpecialOfferForced); });
}
HOME_STEP(Offers, OpenSpecialOffer)
