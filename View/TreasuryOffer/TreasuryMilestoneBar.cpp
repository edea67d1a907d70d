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
    _arrived.push_back(static_cast<int>(points));
    if (!_catchingUp.IsRunning())
        _catchingUp = StartRoutine(CatchUp());
}

Routine TreasuryMilestoneBar::CatchUp() {
    while (!_arrived.empty()) {
        int points = _arrived.front(), from = _shown.milestonePoints;
        _arrived.erase(_arrived.begin());
        auto milestone = _shown.CurrentMilestone();
        if (_shown.AdvanceMilestone(points)) {
            co_await Fill(from, milestone.points, milestone.points);
            FlyMilestone(milestone);
            co_await Seconds(0.6);
            UpdateRewardHolder();
            auto& shown = chestImage->Object().IsActiveSelf() ? chestImage->Object() : *milestoneRewardHolder;
            shown.SetLocalScale(0);
            TweenExtensions::DOFullScale(shown, Vector3::All(1.05f), 0.2f, 0.1f);
            from = 0;
        }
        co_await Fill(from, _shown.milestonePoints, _shown.CurrentMilestone().points);
    }
}

Routine TreasuryMilestoneBar::Fill(int from, int to, int needed) {
    UpdateProgressValue(from, needed);
    co_await TweenExtensions::AnimateProgress(*this, from, to, 0.4f,
                                              {*this, [this, needed](int points) { UpdateProgressValue(points, needed); }});
    UpdateProgressValue(to, needed);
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
    if (auto cell = RewardRenderer::Make(rewards.front(), milestoneRewardHolder)) {
        cell->Object().SetSize(milestoneRewardHolder->Size());
        cell->ShowSingleUnit = false;
        cell->Refresh();
    }
}

void TreasuryMilestoneBar::FlyMilestone(const MiniGameMilestone& milestone) {
    if (auto cells = milestoneRewardHolder->FindAllInSubtree<RewardRenderer>(); !cells.empty()) {
        cells.front()->FlyReward(flyingHolder, 0.5f, 0);
        cells.front()->Object().Destroy();
        return;
    }
    Tween::Scale(chestImage->Object(), 0, 0.3f);
    RewardViewUtility::FlyMultipleRewards(milestone.rewards, flyingHolder, chestImage->Object(), 120);
}

void TreasuryMilestoneBar::OnMilestoneChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_shown.CurrentMilestone().rewards, chestImage->Object(), TooltipPosition::Bottom);
}

void TreasuryMilestoneBar::OnProgressClicked() { MiniGameMilestonesInfoPopup::ShowTreasuryOffer(CardTreasuryOfferModel::Instance()); }
