#include "View/TreasuryOffer/TreasuryOfferPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Records/Rewards/RewardSource.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Payments/PaymentConnectionPopup.h"
#include "View/Shop/ShopPopup.h"
#include "View/VideoAds/VideoOffer.h"

#include <algorithm>

COMPONENT(TreasuryOfferPopup, Popup, remainingTimeLabel, milestoneBar, slotTemplate, positions, newEntryPosition, moveTime, moveDelay)
COMPONENT(HolidayOfferPopup, TreasuryOfferPopup)
COMPONENT(TreasuryOfferController, TimedOfferButton, OnClick)

// Doesn't mark the offer for holidays as shown, because it is short and should open each time the player comes home.
Ref<TreasuryOfferPopup> TreasuryOfferPopup::Show() {
    auto& model = CardTreasuryOfferModel::Instance();
    if (model.IsHolidayOffer())
        return FromTemplate<TreasuryOfferPopup>("UI/HomeScreen/JungleOffer/HolidayOfferPopup");
    auto popup = FromTemplate<TreasuryOfferPopup>("UI/HomeScreen/TreasuryOffer/CardTreasuryOfferPopup");
    model.MarkShown();
    return popup;
}

void TreasuryOfferPopup::OnStart() {
    auto& model = CardTreasuryOfferModel::Instance();
    model.Watch(*this);
    model.OnBought.Subscribe(*this, &TreasuryOfferPopup::OnBought);
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &TreasuryOfferPopup::ShowTime);
    PaymentModel::Instance().StoreInitialized.Subscribe(*this, &TreasuryOfferPopup::UpdatePrices);
    WalletModel::Instance().WalletUpdated.Subscribe(*this, &TreasuryOfferPopup::UpdatePrices);  // the player's skip-its replace videos
    _endTimestamp = model.Offer()->endTimestamp;
    ShowTime();
    milestoneBar->Initialize(*model.Offer());
    AddSlots();
    Appear();
}

void TreasuryOfferPopup::ShowTime() { remainingTimeLabel->SetText(GetEventTimeLabel(_endTimestamp)); }

void TreasuryOfferPopup::UpdatePrices() {
    for (auto& slot : _slots)
        slot->UpdatePrice();
}

// ---- Gifts

Ref<TreasuryOfferRenderer> TreasuryOfferPopup::FindNextSlot() const {
    auto next = std::find_if(_slots.begin(), _slots.end(), [](auto& slot) { return !slot->IsTaken(); });
    return next == _slots.end() ? Ref<TreasuryOfferRenderer>() : *next;
}

void TreasuryOfferPopup::AddSlots() {
    auto& model = CardTreasuryOfferModel::Instance();
    auto taken = std::count_if(_slots.begin(), _slots.end(), [](auto& slot) { return slot->IsTaken(); });
    while (model.HasValidSettings() && _slots.size() < positions.size()) {
        auto& offer = *model.Offer();
        int ahead = static_cast<int>(_slots.size()) - static_cast<int>(taken);
        auto place = offer.FindPlace(ahead);
        if (!place)
            return;
        auto slot = SceneObject::FromTemplate(slotTemplate, positions[_slots.size()])->Get<TreasuryOfferRenderer>();
        slot->Initialize(*place, offer.Slot(*place), ahead > 0, offer.HasMilestonePoints());
        slot->OnBuy.Subscribe(*this, [this, slot] { StartRoutine(Buy(slot)); });
        _slots.push_back(slot);
    }
}

// Slides in the gifts, one after the other.
void TreasuryOfferPopup::Appear() {
    float delay = 0.1f;
    for (auto& slot : _slots) {
        slot->Object().SetLocalPosition({PopupWidth() * 1.5f, 0, 0});
        slot->MoveTo(slot->Object().Parent(), 0.6f).Delay(delay).Ease(Ease::OutSine);
        delay += 0.05f;
    }
}

void TreasuryOfferPopup::MoveUp() {
    size_t old = _slots.size();
    AddSlots();
    for (size_t i = 0; i < _slots.size(); ++i) {
        auto& slot = _slots[i]->Object();
        if (i >= old && newEntryPosition) {
            slot.SetPosition(newEntryPosition->Position());
        } else if (i >= old) {
            slot.SetLocalScale(0);
            Tween::Scale(slot, 1, 0.4f);
        }
        _slots[i]->MoveTo(positions[i], moveTime).Delay(static_cast<float>(i) * moveDelay);
    }
}

// ---- Taking a gift

Routine TreasuryOfferPopup::Buy(Ref<TreasuryOfferRenderer> slot) {
    if (slot != FindNextSlot()) {
        slot->RefuseToOpen();
        co_return;
    }
    int place = slot->Place();
    auto& offer = slot->Slot();
    bool isFree = !offer.videoAd && offer.coinPrice <= 0;
    if (offer.IsRealMoneyOffer())
        PaymentConnectionPopup::Show(offer.productId, PaymentReason::TreasuryOffer);
    else if (!isFree && !RapidTapFilter::Accepts(*slot->priceLabel->Object().Parent()))  // a free gift may have been here a moment ago
        co_return;
    else if (WalletModel::Instance().Coins() < offer.coinPrice)
        ShopPopup::Show(PaymentReason::TreasuryOffer);
    else if (!offer.videoAd || co_await VideoOffer::Take(VideoAdsPlacement::JungleOffer, RewardSource::CardTreasuryReward))
        CardTreasuryOfferModel::Instance().BuyNextOffer(place);
}

// Runs after each purchase, including a payment that arrives late.
void TreasuryOfferPopup::OnBought(int place, const Rewards& gifts) {
    if (auto next = FindNextSlot(); next && next->Place() == place) {
        PaymentModel::Instance().MarkSeen();
        auto packs = Reward::FindOpenedPacks(gifts);
        _packs.insert(_packs.end(), packs.begin(), packs.end());
        StartRoutine(ShowBought(next));
    }
}

Routine TreasuryOfferPopup::ShowBought(Ref<TreasuryOfferRenderer> slot) {
    slot->ShowBuyAnimation(Object());
    milestoneBar->Collect(slot->Slot().milestonePoints, slot->milestonePointsHolder->Position());
    slot->milestonePointsHolder->SetActive(false);
    co_await Seconds(0.6);
    co_await Tween::Scale(slot->Object(), 0, 0.4f);
    std::erase(_slots, slot);
    slot->Object().Destroy();
    MoveUp();
    if (auto next = FindNextSlot())
        next->Unlock();
    if (!_slots.empty() && _packs.empty())
        co_return;
    co_await Until([bar = milestoneBar] { return bar->IsAtRest(); });
    if (_slots.empty())
        Close();
    else
        OpenPacks();
}

void TreasuryOfferPopup::OpenPacks() {
    if (auto packs = std::exchange(_packs, {}); !packs.empty())
        CollectionPuzzlePieceRewardsPopup::Show(packs);
}

void TreasuryOfferPopup::OnClose() {
    if (!PopupManager::Instance().IsRemovingAll())
        OpenPacks();
}

// ---- HolidayOfferPopup

void HolidayOfferPopup::Appear() {
    if (auto home = MainScreenController::Instance)
        home->BlockInput();
}

void HolidayOfferPopup::OnClose() {
    TreasuryOfferPopup::OnClose();
    if (auto home = MainScreenController::Instance)
        home->UnblockInput();
}

// ---- Home screen

std::optional<std::string> TreasuryOfferController::FindTimeLabel() const {
    auto& model = CardTreasuryOfferModel::Instance();
    return model.IsActive() ? std::optional(GetEventTimeLabel(model.GetEndTimestamp())) : std::nullopt;
}

static Routine OpenTreasuryOffer(Ref<HomeScreenController> home, LevelOutcome) {
    co_await home->OpenByItself([] { return CardTreasuryOfferModel::Instance().ShouldShow(); }, [] { TreasuryOfferPopup::Show(); });
}
HOME_STEP(Offers, OpenTreasuryOffer)
