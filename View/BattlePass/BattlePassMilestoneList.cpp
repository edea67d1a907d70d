#include "View/BattlePass/BattlePassMilestoneList.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Records/Rewards/RewardKind.h"
#include "Settings/Economy/ChestSettings.h"
#include "View/Tooltips/RewardContainerTooltip.h"
#include "View/Tooltips/TooltipMessagePopup.h"

#include <algorithm>

COMPONENT(BattlePassMilestoneRenderer, SpoolRenderer, lvlLabel, positionImage, progressSlider, freeReward, premiumReward, freeRewardHolder,
          premiumRewardHolder, btnClaimFreeReward, btnClaimPremiumReward, premiumLockIcon, freeRewardIconCheck, premiumRewardIconCheck,
          bottomSeparator, placeAboveButton, scaleAboveButton, buttonScale, OnFreeRewardClicked, OnPremiumRewardClicked,
          OnClaimFreeRewardClicked, OnClaimPremiumRewardClicked)
COMPONENT(BattlePassMilestoneList, VerticalSpoolWithMultipleRenderers, battlePassMilestoneRenderer, headerMilestoneController)

// ---- Drawing a step

// Returns how much of the step's bar is full, from 0 to 1.
static float CalculateProgress(const BattlePassMilestone& milestone, int step) {
    auto& pass = BattlePassModel::Instance();
    int currentStep = pass.CurrentRewardIndex();
    if (step != currentStep)
        return step < currentStep ? 1 : 0;
    if (milestone.points < 1)
        return 1;
    return std::clamp(static_cast<float>(pass.CurrentPoints()) / static_cast<float>(milestone.points), 0.0f, 1.0f);
}

// Ends a running animation of the check mark.
static void ShowCheckMark(SceneObject& checkMark, bool isShown) {
    Tween::KillAll(checkMark);
    checkMark.SetLocalScale(1);
    checkMark.SetActive(isShown);
}

// Shows a step of the Season Pass: its number, its progress bar, a free gift, and a gift for players who own the pass.
void BattlePassMilestoneRenderer::OnDataChanged() {
    auto* milestone = DataAs<BattlePassMilestone>();
    if (!milestone || !lvlLabel)
        return;

    auto& pass = BattlePassModel::Instance();
    int step = Position();  // counted from 0, while players see it counted from 1
    int currentStep = pass.CurrentRewardIndex();
    bool isReached = step < currentStep;
    ShowReward(milestone->freeReward, *freeRewardHolder, _freeRewardRenderer);
    ShowReward(milestone->premiumReward, *premiumRewardHolder, _premiumRewardRenderer);

    lvlLabel->SetText(std::to_string(step + 1));
    lvlLabel->style = isReached ? "numberOnColour" : "number";
    if (isReached)
        positionImage->SetSprite("position_bg_completed");
    else
        positionImage->SetSprite(step == currentStep ? "position_bg_current" : "position_bg_locked");

    Tween::KillAll(*progressSlider);
    progressSlider->fillAmount = CalculateProgress(*milestone, step);
    // A line below the last reached step separates it from those that are still ahead.
    Tween::KillAll(*bottomSeparator);
    bool isLastReachedStep = step == currentStep - 1;
    bottomSeparator->fillAmount = isLastReachedStep ? 1 : 0;

    ShowButton(*btnClaimFreeReward, *freeRewardHolder, pass.CanClaimFreeReward(step));
    ShowButton(*btnClaimPremiumReward, *premiumRewardHolder, pass.CanClaimPremiumReward(step));
    ShowCheckMark(*freeRewardIconCheck, pass.HasClaimedFreeReward(step));
    ShowCheckMark(*premiumRewardIconCheck, pass.HasClaimedPremiumReward(step));

    Tween::KillAll(*premiumLockIcon);
    premiumLockIcon->SetLocalScale(1);
    premiumLockIcon->SetLocalRotation({});
    premiumLockIcon->Get<AtlasImage>()->SetAlpha(1);
    premiumLockIcon->SetActive(!pass.HasPass());
}

void BattlePassMilestoneRenderer::ShowReward(const Reward& reward, SceneObject& holder, Ref<RewardRenderer>& renderer) const {
    for (auto& oldRenderer : holder.Children())
        oldRenderer->Destroy();
    renderer = RewardRenderer::Make(reward, holder);
    if (renderer)
        renderer->Object().SetSize(holder.Size());
}

// Shows or hides the button that collects a gift. While the button is shown, the gift is smaller and lies above it.
void BattlePassMilestoneRenderer::ShowButton(SceneObject& button, SceneObject& holder, bool isShown) const {
    Tween::KillAll(button);
    button.SetLocalScale(buttonScale);
    button.SetActive(isShown);
    holder.SetAnchoredPosition(isShown ? placeAboveButton : Vector2{0, 8});
    holder.SetLocalScale(isShown ? scaleAboveButton : 1);
}

// ---- Animations

Tween BattlePassMilestoneRenderer::AnimateProgressBar(float value) {
    return TweenExtensions::DoFill(progressSlider, value, 0.5f).Ease(Ease::OutCubic);
}

Tween BattlePassMilestoneRenderer::AnimateSeparator(float value) {
    return TweenExtensions::DoFill(bottomSeparator, value, 0.7f).Ease(Ease::OutCubic);
}

// The player has reached this step: its gifts can be collected now.
void BattlePassMilestoneRenderer::ShowClaimButtonsWithAnimation() {
    auto& pass = BattlePassModel::Instance();
    if (pass.CanClaimFreeReward(Position()))
        PopInButton(*btnClaimFreeReward, *freeRewardHolder);
    if (pass.CanClaimPremiumReward(Position()))
        PopInButton(*btnClaimPremiumReward, *premiumRewardHolder);
}

void BattlePassMilestoneRenderer::PopInButton(SceneObject& button, SceneObject& holder) const {
    ShowButton(button, holder, /*isShown=*/true);
    button.SetLocalScale(0);
    TweenExtensions::DoFullScale(button, Vector3::All(1.15f * buttonScale), Vector3::All(buttonScale), 0.6f, 0.1f);
}

void BattlePassMilestoneRenderer::PopInCheckMark(SceneObject& check) const {
    check.SetActive(true);
    check.SetLocalScale(0);
    TweenExtensions::DOFullScale(check, Vector3::All(1.15f), 0.2f, 0.1f);
}

// Opens the lock after the Season Pass was bought.
void BattlePassMilestoneRenderer::StartLockAnimation() {
    if (!premiumLockIcon)
        return;

    Tween::KillAll(*premiumLockIcon);
    auto opening = Tween::Sequence();
    opening.Append(Tween::Scale(premiumLockIcon, 1.25f, 0.2f).Ease(Ease::OutSine));
    opening.Append(Tween::Scale(premiumLockIcon, 0, 0.5f).Ease(Ease::InSine));
    opening.Join(TweenExtensions::DOSafeFade(premiumLockIcon->Get<AtlasImage>(), 0, 0.5f));
    if (BattlePassModel::Instance().CanClaimPremiumReward(Position()))
        PopInButton(*btnClaimPremiumReward, *premiumRewardHolder);
}

void BattlePassMilestoneRenderer::FlyReward(bool isFree, Ref<SceneObject> holder) {
    auto& reward = isFree ? _freeRewardRenderer : _premiumRewardRenderer;
    if (reward)
        reward->FlyReward(holder, 0.5f, 0);
}

// ---- Taps

bool BattlePassMilestoneRenderer::ShowChestContents(const Ref<RewardRenderer>& reward, const SceneObject& target) const {
    if (!reward || !IsChest(reward->Reward.RewardType))
        return false;

    auto& contents = ChestSettings::Instance().GetRewardsForChest(reward->Reward.RewardType);
    RewardContainerTooltip::ShowDefaultTooltip(contents, target, TooltipPosition::Top);
    return true;
}

static void ShowTooltip(const SceneObject& target, std::string_view term) {
    TooltipMessagePopup::Show(target, TooltipPosition::Top, Words::Translate(term));
}

// Collects the free gift if the step is reached. Otherwise, explains why that isn't possible, or shows what the chest contains.
void BattlePassMilestoneRenderer::OnFreeRewardClicked() {
    auto& pass = BattlePassModel::Instance();
    if (pass.CanClaimFreeReward(Position())) {
        OnClaimFreeRewardClicked();
        return;
    }
    if (pass.HasClaimedFreeReward(Position())) {
        ShowTooltip(*freeReward, "BattlePass/battle_pass_already_claimed");
        return;
    }

    bool isChest = ShowChestContents(_freeRewardRenderer, *freeReward);
    if (!isChest)
        ShowTooltip(*freeReward, "BattlePass/battle_pass_unlock_stage");
}

// Collects the gift that only players with a Season Pass get. If that isn't possible, explains why, or shows what the chest contains.
// Without the pass, the lock shakes.
void BattlePassMilestoneRenderer::OnPremiumRewardClicked() {
    auto& pass = BattlePassModel::Instance();
    if (pass.CanClaimPremiumReward(Position())) {
        OnClaimPremiumRewardClicked();
        return;
    }
    if (pass.HasClaimedPremiumReward(Position())) {
        ShowTooltip(*premiumReward, "BattlePass/battle_pass_already_claimed");
        return;
    }

    bool isChest = ShowChestContents(_premiumRewardRenderer, *premiumReward);
    if (isChest)
        return;
    if (pass.HasPass()) {
        ShowTooltip(*premiumReward, "BattlePass/battle_pass_unlock_stage");
        return;
    }

    ShowTooltip(*premiumReward, "BattlePass/battle_pass_no_pass_unlock_stage");
    Tween::KillAll(*premiumLockIcon);
    premiumLockIcon->SetLocalRotation({});
    Tween::ShakeRotation(premiumLockIcon, {0, 0, 15}, 0.2f, {});
}

// Collects the gift. The popup shows the gift when the model raises OnClaimedFreeReward.
void BattlePassMilestoneRenderer::OnClaimFreeRewardClicked() {
    if (!BattlePassModel::Instance().CanClaimFreeReward(Position()))
        return;

    ShowButton(*btnClaimFreeReward, *freeRewardHolder, /*isShown=*/false);
    PopInCheckMark(*freeRewardIconCheck);
    BattlePassModel::Instance().ClaimFreeReward(Position());
}

void BattlePassMilestoneRenderer::OnClaimPremiumRewardClicked() {
    if (!BattlePassModel::Instance().CanClaimPremiumReward(Position()))
        return;

    ShowButton(*btnClaimPremiumReward, *premiumRewardHolder, /*isShown=*/false);
    PopInCheckMark(*premiumRewardIconCheck);
    BattlePassModel::Instance().ClaimPremiumReward(Position());
}

// ---- The list

void BattlePassMilestoneList::ShowMilestones() {
    std::vector<std::any> items{BattlePassMilestone()};  // row 0: the start, before the first step
    for (auto& milestone : BattlePassModel::Instance().Settings()->milestones)
        items.push_back(milestone);
    SetItems(std::move(items));
}

std::string BattlePassMilestoneList::GetRendererForItem(const std::any&, int index) {
    return (index == 0 ? headerMilestoneController : battlePassMilestoneRenderer).path;
}

Ref<BattlePassMilestoneRenderer> BattlePassMilestoneList::FindRow(int milestone) const {
    return dynamic_cast<BattlePassMilestoneRenderer*>(RowOf(milestone + 1).Find());
}
