#include "View/Offers/OfferBundleView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(OfferBundleView, Component, rewardsListContainer, importantRewardBackground, importantRewardContainer, button)

// Prepares a bundle of gifts that are sold together: the best gift, which is the last one, at the top, and the others in a list.
void OfferBundleView::SetRewards(const Rewards& rewards) {
    if (!rewards.empty()) {
        _listedCells = RewardRenderer::MakeAll({rewards.begin(), rewards.end() - 1}, rewardsListContainer->Object());
        for (auto& bestCell : RewardRenderer::MakeAll({rewards.back()}, importantRewardContainer))
            bestCell->Object().SetSize(importantRewardContainer->Size());
    }

    // Hide everything until it is revealed.
    _buttonScale = button->Object().LocalScale().x;
    button->Object().SetLocalScale(0);
    rewardsListContainer->Object().SetLocalScale({1, 0, 1});
    rewardsListContainer->SetAlpha(0);
    for (auto& cell : _listedCells)
        cell->Object().SetLocalScale(0);
    importantRewardBackground->Object().SetLocalScale(0);
    importantRewardBackground->SetAlpha(0);
}

Routine OfferBundleView::ShowButton() {
    co_await Tween::Scale(button->Object(), _buttonScale, 0.15f);
    co_await Seconds(0.05);
}

Routine OfferBundleView::ShowList() {
    TweenExtensions::DOSafeFade(rewardsListContainer, 1, 0.15f);
    co_await Tween::Scale(rewardsListContainer->Object(), 1, 0.3f);
    co_await Seconds(0.05);
}

// Reveals the gifts of the list one after the other, then the best one.
Routine OfferBundleView::ShowRewards() {
    for (auto& cell : _listedCells) {
        Tween::Scale(cell->Object(), 1, 0.2f);
        co_await Seconds(0.05);
    }
    TweenExtensions::DOSafeFade(importantRewardBackground, 1, 0.15f);
    co_await Tween::Scale(importantRewardBackground->Object(), 1, 0.2f);
}
