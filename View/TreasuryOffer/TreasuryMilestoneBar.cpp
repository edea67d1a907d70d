#include "View/TreasuryOffer/TreasuryMilestoneBar.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Utility/Log.h"
#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/Tooltips/RewardContainerTooltip.h"

#include <algorithm>

COMPONENT(TreasuryMilestoneBar, ItemDisplayer, slider, pointsLabel, milestoneRewardHolder, chestImage, collectingEffect, flyingHolder,
          OnMilestoneChestClicked, OnProgressClicked)

void TreasuryMilestoneBar::Initialize(const CardTreasuryOffer& offer) {
    _shown = offer;
    Object().SetActive(offer.HasMilestonePoints());
    if (!offer.HasMilestonePoints())
        return;

    UpdateRewardHolder();
    UpdateProgressValue(_shown.milestonePoints, _shown.CurrentMilestone().points);
}

void TreasuryMilestoneBar::Collect(int points, Vector3 from) {
    if (points > 0)
        collectingEffect->CollectItemAtPosition(HoldBack(points), from);
    else
        AddItem(0);
}

void TreasuryMilestoneBar::AddItem(int64_t points) {
    ItemDisplayer::AddItem(points);
    if (!_shown.HasMilestonePoints())
        return;

    _pendingPoints.push_back(static_cast<int>(points));
    if (!_animation.IsRunning())
        _animation = StartRoutine(AnimateNewPoints());
}

Routine TreasuryMilestoneBar::AnimateNewPoints() {
    while (!_pendingPoints.empty()) {
        int points = _pendingPoints.front();
        _pendingPoints.erase(_pendingPoints.begin());

        int shownPoints = _shown.milestonePoints;
        auto milestone = _shown.CurrentMilestone();
        bool hasFilledBar = _shown.AdvanceMilestone(points);
        if (hasFilledBar) {
            co_await Fill(shownPoints, milestone.points, milestone.points);
            FlyMilestone(milestone);
            co_await Seconds(0.6);

            UpdateRewardHolder();
            auto& nextGift = chestImage->Object().IsActiveSelf() ? chestImage->Object() : *milestoneRewardHolder;
            nextGift.SetLocalScale(0);
            TweenExtensions::DOFullScale(nextGift, Vector3::All(1.05f), 0.2f, 0.1f);
            shownPoints = 0;
        }
        co_await Fill(shownPoints, _shown.milestonePoints, _shown.CurrentMilestone().points);
    }
}

Routine TreasuryMilestoneBar::Fill(int from, int to, int needed) {
    auto showPoints = [this, needed](int points) { UpdateProgressValue(points, needed); };
    showPoints(from);
    co_await TweenExtensions::AnimateProgress(*this, from, to, 0.4f, {*this, showPoints});
    showPoints(to);
}

void TreasuryMilestoneBar::UpdateProgressValue(int points, int needed) {
    slider->SetValue(static_cast<float>(points) / static_cast<float>(std::max(1, needed)));
    pointsLabel->SetText(Compose(points, "/", needed));
}

void TreasuryMilestoneBar::UpdateRewardHolder() {
    auto& rewards = _shown.CurrentMilestone().rewards;
    bool isSingle = rewards.size() == 1;
    milestoneRewardHolder->DestroyChildren();
    chestImage->Object().SetActive(!isSingle);
    chestImage->SetSprite(_shown.MilestoneChestImage(_shown.milestoneIndex));
    if (!isSingle)
        return;

    if (auto reward = RewardRenderer::Make(rewards.front(), milestoneRewardHolder)) {
        reward->Object().SetSize(milestoneRewardHolder->Size());
        reward->ShowSingleUnit = false;
        reward->Refresh();
    }
}

void TreasuryMilestoneBar::FlyMilestone(const MiniGameMilestone& milestone) {
    auto shownRewards = milestoneRewardHolder->FindAllInSubtree<RewardRenderer>();
    if (!shownRewards.empty()) {
        shownRewards.front()->FlyReward(flyingHolder, 0.5f, 0);
        shownRewards.front()->Object().Destroy();
        return;
    }

    Tween::Scale(chestImage->Object(), 0, 0.3f);
    RewardViewUtility::FlyMultipleRewards(milestone.rewards, flyingHolder, chestImage->Object(), 120);
}

void TreasuryMilestoneBar::OnMilestoneChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_shown.CurrentMilestone().rewards, chestImage->Object(), TooltipPosition::Bottom);
}

void TreasuryMilestoneBar::OnProgressClicked() { MiniGameMilestonesInfoPopup::ShowTreasuryOffer(CardTreasuryOfferModel::Instance()); }
