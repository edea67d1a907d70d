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

void MarketRewardRenderer::SetReward(const MarketReward& marketReward, std::string_view tendColor) {
    _marketReward = marketReward;
    imgTend->SetSprite(Compose("tend_", tendColor));
    if (auto reward = RewardRenderer::Make(marketReward.reward, rewardHolder))
        reward->Object().SetSize(rewardHolder->Size());

    bool isForCoins = marketReward.coins > 0;
    grpCoins->SetActive(isForCoins);
    lblPrice->SetText(isForCoins ? ShopUtil::GetCoinAmountLabel(marketReward.coins) : ShopUtil::GetPriceLabel(marketReward.productId));
    ShowAvailable();
}

void MarketRewardRenderer::ShowAvailable() {
    int available = std::max(MarketModel::Instance().GetAvailable(_marketReward), 0);
    lblAvailable->SetText(Compose(available, "/", _marketReward.count));
    button->interactable = available > 0;
    rewardHolder->SetActive(available > 0);
    holderSold->SetActive(available == 0);
}

void MarketRewardRenderer::Refresh() {
    bool wasOpen = button->interactable;
    ShowAvailable();
    bool isSoldOutNow = wasOpen && !button->interactable;
    if (!isSoldOutNow)
        return;

    float endY = holderSold->LocalPosition().y;
    holderSold->SetLocalPosition(holderSold->LocalPosition() + Vector3{0, Object().Size().y, 0});
    Tween::LocalMoveY(holderSold, endY, 0.5f).Ease(Ease::OutBounce);
    AudioManager::Instance().PlaySfx("Level/windows_blinds_closed");
}

void MarketRewardRenderer::OnClick() {
    auto& model = MarketModel::Instance();
    if (model.GetAvailable(_marketReward) <= 0)
        return;

    bool isForCoins = _marketReward.coins > 0;
    if (!isForCoins) {
        model.MarkForShopping(_marketReward);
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
