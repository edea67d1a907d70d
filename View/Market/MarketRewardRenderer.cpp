#include "View/Market/MarketRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Market/MarketModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Services/Audio/AudioManager.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Payments/PaymentConnectionPopup.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Shop/ShopPopup.h"

#include <algorithm>

COMPONENT(MarketRewardRenderer, Component, button, rewardHolder, grpCoins, holderSold, lblAvailable, lblPrice, imgTend, OnClick)

// Shows an item of the market as a stall, with its price in coins or in real money. The awning of the stall has the colour `tendColor`.
void MarketRewardRenderer::SetReward(const MarketReward& marketReward, std::string_view tendColor) {
    _marketReward = marketReward;
    auto& awning = imgTend;
    awning->SetSprite(Compose("tend_", tendColor));
    if (auto reward = RewardRenderer::Make(marketReward.reward, rewardHolder))
        reward->Object().SetSize(rewardHolder->Size());

    bool isForCoins = marketReward.coins > 0;
    grpCoins->SetActive(isForCoins);
    lblPrice->SetText(isForCoins ? ShopUtil::GetCoinAmountLabel(marketReward.coins) : ShopUtil::GetPriceLabel(marketReward.productId));
    ShowAvailable();
}

// Shows how many of the item are left. If it is sold out, the stall is closed.
void MarketRewardRenderer::ShowAvailable() {
    int available = std::max(MarketModel::Instance().GetAvailable(_marketReward), 0);
    lblAvailable->SetText(Compose(available, "/", _marketReward.count));
    button->interactable = available > 0;
    rewardHolder->SetActive(available > 0);
    holderSold->SetActive(available == 0);
}

// Shows what is left after a purchase. If that was the last one, a shutter falls down and closes the stall.
void MarketRewardRenderer::Refresh() {
    bool wasOpen = button->interactable;
    ShowAvailable();
    bool isSoldOutNow = wasOpen && !button->interactable;
    if (!isSoldOutNow)
        return;

    auto& shutter = holderSold;
    float endY = shutter->LocalPosition().y;
    shutter->SetLocalPosition(shutter->LocalPosition() + Vector3{0, Object().Size().y, 0});
    Tween::LocalMoveY(shutter, endY, 0.5f).Ease(Ease::OutBounce);
    AudioManager::Instance().PlaySfx("Level/windows_blinds_closed");
}

// Buys the item for coins, or starts a purchase with real money.
void MarketRewardRenderer::OnClick() {
    auto& model = MarketModel::Instance();
    if (model.GetAvailable(_marketReward) <= 0)
        return;

    bool isForCoins = _marketReward.coins > 0;
    if (!isForCoins) {
        model.MarkForShopping(_marketReward);  // remembers the item, because several may have the same product id
        PaymentConnectionPopup::Show(_marketReward.productId, PaymentReason::Market);
        return;
    }

    // The popup opens by itself, so a quick tap may be an accident.
    if (!RapidTapFilter::Accepts(*lblPrice->Object().Parent()))
        return;
    if (WalletModel::Instance().Coins() < _marketReward.coins) {
        ShopPopup::Show(PaymentReason::Market);
        return;
    }

    model.BuyForCoins(_marketReward);
}
