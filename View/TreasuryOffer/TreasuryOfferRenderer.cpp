#include "View/TreasuryOffer/TreasuryOfferRenderer.h"

#include "Engine/Input/Button.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Rewards/RewardRenderer.h"

#include <algorithm>

COMPONENT(TreasuryOfferRenderer, Component, backgroundImage, innerImage, skins, rewardsHolder, rewardSizes, buyButtonHolder, priceLabel,
          coinIcon, videoAdIcon, lockIcon, chain, checkImage, milestonePointsHolder, milestonePointsLabel, OnClick)

void TreasuryOfferRenderer::Initialize(int place, const TreasurySlot& slot, bool isLocked, bool hasMilestonePoints) {
    _place = place;
    _slot = slot;
    _isLocked = isLocked;

    UpdateSkin();
    ShowRewards();
    UpdatePrice();
    UpdateLock();

    checkImage->SetActive(false);
    milestonePointsHolder->SetActive(hasMilestonePoints);
    milestonePointsLabel->SetText(Compose(slot.milestonePoints));
}

void TreasuryOfferRenderer::UpdateSkin() {
    if (skins == 0)
        return;
    backgroundImage->SetSprite(Compose("bg_template_", _place % skins));
    innerImage->SetSprite(Compose("bg_template_inner_", _place % skins));
}

void TreasuryOfferRenderer::ShowRewards() {
    _rewards = RewardRenderer::MakeAll(_slot.rewards, rewardsHolder->Object());
    for (auto& reward : _rewards) {
        reward->ShowSingleUnit = false;
        reward->Refresh();
    }

    // The last size is also for more rewards than there are sizes.
    size_t sizeIndex = std::min(std::max<size_t>(_rewards.size(), 1), rewardSizes.size()) - 1;
    rewardsHolder->cellSize = Vector2{1, 1} * rewardSizes[sizeIndex];
}

void TreasuryOfferRenderer::UpdatePrice() {
    bool isVideo = _slot.videoAd && !_slot.IsRealMoneyOffer();
    bool costsCoins = !_slot.IsRealMoneyOffer() && _slot.coinPrice > 0;
    coinIcon->SetActive(costsCoins);
    buyButtonHolder->Object().Get<Button>()->costs = costsCoins;
    videoAdIcon->Object().SetActive(isVideo);
    videoAdIcon->UpdateImage();

    priceLabel->Object().SetActive(!isVideo);
    if (_slot.IsRealMoneyOffer())
        priceLabel->SetText(ShopUtil::GetPriceLabel(_slot.productId));
    else if (costsCoins)
        priceLabel->SetText(ShopUtil::GetCoinAmountLabel(_slot.coinPrice));
    else
        priceLabel->SetTerm("TreasuryOffer/treasury_offer_price_free");
}

void TreasuryOfferRenderer::UpdateLock() {
    bool isFree = !_slot.IsRealMoneyOffer() && _slot.coinPrice <= 0;
    const char* buttonSprite = "btn_default_yellow";
    const char* labelStyle = "secondButton";
    if (_isLocked) {
        buttonSprite = "btn_default_disabled";
        labelStyle = "headingOnColour";
    } else if (isFree) {
        buttonSprite = "btn_default_normal";
        labelStyle = "mainButton";
    }
    buyButtonHolder->SetSprite(buttonSprite);
    priceLabel->style = labelStyle;
    lockIcon->Object().SetActive(_isLocked);
    chain->SetActive(_isLocked);
}

void TreasuryOfferRenderer::Unlock() {
    if (!_isLocked)
        return;

    _isLocked = false;
    UpdateLock();
    lockIcon->Object().SetActive(true);
    TweenExtensions::DOPreferredWidth(lockIcon, 0, 0.4f).OnComplete({*this, [this] { lockIcon->Object().SetActive(false); }});
}

void TreasuryOfferRenderer::RefuseToOpen() {
    Toast::ShowTerm("TreasuryOffer/treasury_offer_claim_prev_toast");
    auto& lock = lockIcon->Object();
    Tween::KillAll(lock);
    lock.SetLocalRotation({});
    Tween::ShakeRotation(lock, {0, 0, 45}, 0.4f, {});
}

Tween TreasuryOfferRenderer::MoveTo(Ref<SceneObject> place, float duration) {
    Tween::KillAll(*this);
    Object().SetParent(place);
    return Tween::LocalMove(Object(), {}, duration).On(*this);
}

void TreasuryOfferRenderer::ShowBuyAnimation(Ref<SceneObject> source) {
    _isClaimed = true;
    buyButtonHolder->Object().SetActive(false);
    checkImage->SetActive(true);
    checkImage->SetLocalScale(0);
    TweenExtensions::DOFullScale(checkImage, Vector3::All(1.15f), 0.4f, 0.1f);

    float delay = 0;
    for (auto& reward : _rewards) {
        reward->FlyReward(source, delay + 0.5f, delay);
        delay += 0.2f;
    }
}
