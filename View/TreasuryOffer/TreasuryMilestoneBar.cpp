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

// Shows the points that the player has collected on the way to the next gift. Some offers have no such points, and hide the bar.
void TreasuryMilestoneBar::Initialize(const CardTreasuryOffer& offer) {
    _shown = offer;
    Object().SetActive(offer.HasMilestonePoints());
    if (!offer.HasMilestonePoints())
        return;

    UpdateRewardHolder();
    UpdateProgressValue(_shown.milestonePoints, _shown.CurrentMilestone().points);
}

// The player has taken a gift with this number of points: they fly to the bar. Without points, updates the bar all the same, because it
// goes through all gifts in order.
void TreasuryMilestoneBar::Collect(int points, Vector3 from) {
    if (points > 0)
        collectingEffect->CollectItemAtPosition(HoldBack(points), from);
    else
        AddItem(0);
}

// Called when points have arrived at the bar. Shows them after those that have arrived before.
void TreasuryMilestoneBar::AddItem(int64_t points) {
    ItemDisplayer::AddItem(points);
    if (!_shown.HasMilestonePoints())
        return;

    _pendingPoints.push_back(static_cast<int>(points));
    if (!_animation.IsRunning())
        _animation = StartRoutine(AnimateNewPoints());
}

// Lets the bar grow. When it is full, its gift flies out, the next gift appears, and the points that are left over count for that one.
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

// Shows what the player gets for the full bar: a single reward as it is, and several rewards as a chest.
void TreasuryMilestoneBar::UpdateRewardHolder() {
    auto& rewards = _shown.CurrentMilestone().rewards;
    bool isSingle = rewards.size() == 1;
    milestoneRewardHolder->DestroyChildren();
    chestImage->Object().SetActive(!isSingle);
    chestImage->SetSprite(_shown.MilestoneChestImage(_shown.CurrentMilestoneIndex()));
    if (!isSingle)
        return;

    if (auto reward = RewardRenderer::Make(rewards.front(), milestoneRewardHolder)) {
        reward->Object().SetSize(milestoneRewardHolder->Size());
        reward->ShowSingleUnit = false;
        reward->Refresh();
    }
}

// Lets the rewards for the full bar rise and fade. Beside the bar, a single reward is shown as it is, and several as a chest.
void TreasuryMilestoneBar::FlyMilestone(const MiniGameMilestone& milestone) {
    auto shownRewards = milestoneRewardHolder->FindAllInSubtree<RewardRenderer>();
    if (!shownRewards.empty()) {
        shownRewards.front()->FlyReward(flyingHolder, 0.5f, 0);  // lets a copy fly
        shownRewards.front()->Object().Destroy();
        return;
    }

    Tween::Scale(chestImage->Object(), 0, 0.3f);
    RewardViewUtility::FlyMultipleRewards(milestone.rewards, flyingHolder, chestImage->Object(), /*cellWidth=*/120);
}

void TreasuryMilestoneBar::OnMilestoneChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_shown.CurrentMilestone().rewards, chestImage->Object(), TooltipPosition::Bottom);
}

void TreasuryMilestoneBar::OnProgressClicked() { MiniGameMilestonesInfoPopup::ShowTreasuryOffer(CardTreasuryOfferModel::Instance()); }
