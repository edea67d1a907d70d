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

// Shows a gift with its price and, if they bring something, its points. `place` is the gift's index on the trail.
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
        reward->ShowSingleUnit = false;  // no "x1"
        reward->Refresh();
    }

    // The last size is also for more rewards than there are sizes.
    size_t sizeIndex = std::min(std::max<size_t>(_rewards.size(), 1), rewardSizes.size()) - 1;
    rewardsHolder->cellSize = Vector2{1, 1} * rewardSizes[sizeIndex];
}

// Shows on the button what the gift costs: real money, coins, a video, or nothing.
void TreasuryOfferRenderer::UpdatePrice() {
    bool isVideo = _slot.videoAd && !_slot.IsRealMoneyOffer();
    bool costsCoins = !_slot.IsRealMoneyOffer() && _slot.coinPrice > 0;
    coinIcon->SetActive(costsCoins);
    // Ignores taps in the first second, so that the player doesn't pay coins by accident. Before it takes real money, the store asks the
    // player.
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

// The button is grey with a lock until the player has taken all gifts before this one. Then it is yellow, or green if the gift costs no
// coins or money.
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

// The player has taken the previous gift, so this one can be taken now. The lock becomes narrower until it is gone.
void TreasuryOfferRenderer::Unlock() {
    if (!_isLocked)
        return;

    _isLocked = false;
    UpdateLock();
    lockIcon->Object().SetActive(true);  // until the end of this animation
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

// Shows a check mark and lets the rewards rise and fade, one after the other.
void TreasuryOfferRenderer::ShowBuyAnimation(Ref<SceneObject> flyingHolder) {
    _isClaimed = true;
    buyButtonHolder->Object().SetActive(false);
    checkImage->SetActive(true);
    checkImage->SetLocalScale(0);
    TweenExtensions::DOFullScale(checkImage, Vector3::All(1.15f), 0.4f, 0.1f);

    float delay = 0;
    for (auto& reward : _rewards) {
        float fadeDelay = delay + 0.5f;  // begins to fade half a second after it begins to rise
        reward->FlyReward(flyingHolder, fadeDelay, /*moveDelay=*/delay);
        delay += 0.2f;
    }
}
