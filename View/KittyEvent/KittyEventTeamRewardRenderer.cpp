#include "View/KittyEvent/KittyEventTeamRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(KittyEventTeamRewardRenderer, Component, rewardIndex, chestImage, btnOpen, pointsHolder, checkImage, pointsLabel, OnClick)

static KittyEventModel& Yarn() { return KittyEventModel::Instance(); }

const KittyTeamReward* KittyEventTeamRewardRenderer::FindReward() const {
    auto& rewards = Yarn().TeamRewards();
    auto index = static_cast<size_t>(rewardIndex);
    return index < rewards.size() ? &rewards[index] : nullptr;
}

void KittyEventTeamRewardRenderer::Refresh() {
    auto* reward = FindReward();
    Object().SetActive(reward);
    if (!reward)
        return;
    bool isClaimed = Yarn().IsClaimedTeamReward(rewardIndex), canClaim = Yarn().CanClaim(rewardIndex);
    chestImage->SetSprite(isClaimed ? "mil_box_claimed" : "milestone_box");
    chestImage->Object().SetLocalScale(isClaimed ? 1.2f : 1);
    checkImage->SetActive(isClaimed);
    btnOpen->SetActive(canClaim);
    pointsHolder->SetActive(!isClaimed && !canClaim);
    pointsLabel->SetText(ShopUtil::GetCoinAmountLabel(reward->points));
}

void KittyEventTeamRewardRenderer::OnUpdate() { btnOpen->Get<ButtonAl>()->SetWaiting(Yarn().IsOpening(rewardIndex)); }

void KittyEventTeamRewardRenderer::OnPointsUpdated() {
    bool couldClaim = btnOpen->IsActiveSelf();
    Refresh();
    if (!couldClaim && btnOpen->IsActiveSelf())
        TweenExtensions::DOFullScale(btnOpen, Vector3::All(1.1f), 0.2f, 0.1f);
}

void KittyEventTeamRewardRenderer::OnClick() {
    auto* reward = FindReward();
    if (!reward)
        return Refresh();
    if (Yarn().IsClaimedTeamReward(rewardIndex))
        return Toast::ShowTerm("KittyTeamEvent/team_reward_claimed_tooltip");
    int32_t missing = reward->points - Yarn().Points();
    if (missing > 0)
        RewardContainerTooltip::ShowDefaultTooltip(
            reward->rewards, chestImage->Object(), TooltipPosition::Top,
            StringExtensions::SwapPlaceholders(Words::Translate("KittyTeamEvent/team_reward_tooltip_title"), {std::to_string(missing)}));
    else if (Yarn().IndividualPoints() == 0)
        Toast::ShowTerm("KittyTeamEvent/contribution_needed_tooltip");
    else
        Yarn().ClaimReward(rewardIndex);
}
