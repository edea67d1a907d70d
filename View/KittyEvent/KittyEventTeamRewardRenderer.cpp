/*
 * Draws one chest of the team and reacts to taps on it. The state of the chest isn't kept here:
 * the methods ask KittyEventModel for it by rewardIndex, which must be set before the first
 * Refresh(). Refresh() redraws everything except the button's waiting state, which OnUpdate()
 * polls, and OnClick() either claims the reward or explains what is in the way.
 */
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
    // The cast turns a negative index into a huge one, so a single comparison rejects -1 as well
    // as an index past the end.
    auto index = static_cast<size_t>(rewardIndex);
    return index < rewards.size() ? &rewards[index] : nullptr;
}

// A chest shows how many points the team needs for it, then a button that opens it, and at last a check mark.
void KittyEventTeamRewardRenderer::Refresh() {
    auto* reward = FindReward();
    Object().SetActive(reward);
    if (!reward)
        return;

    bool isClaimed = Yarn().IsClaimedTeamReward(rewardIndex);
    bool canClaim = Yarn().CanClaim(rewardIndex);
    chestImage->SetSprite(isClaimed ? "mil_box_claimed" : "milestone_box");
    chestImage->Object().SetLocalScale(isClaimed ? 1.2f : 1);
    checkImage->SetActive(isClaimed);
    btnOpen->SetActive(canClaim);
    pointsHolder->SetActive(!isClaimed && !canClaim);
    pointsLabel->SetText(ShopUtil::GetCoinAmountLabel(reward->points));
}

void KittyEventTeamRewardRenderer::OnUpdate() { btnOpen->Get<ButtonAl>()->SetWaiting(Yarn().IsOpening(rewardIndex)); }

void KittyEventTeamRewardRenderer::OnPointsUpdated() {
    // The button's visibility is the only record of the previous state, so it must be read before
    // Refresh() overwrites it.
    bool couldClaim = btnOpen->IsActiveSelf();
    Refresh();

    bool isNewlyClaimable = !couldClaim && btnOpen->IsActiveSelf();
    if (isNewlyClaimable)
        TweenExtensions::DOFullScale(btnOpen, Vector3::All(1.1f), 0.2f, 0.1f);
}

// Opens the chest. If that isn't possible, tells the player why: it is already open, the team lacks points, or the player hasn't brought
// any.
void KittyEventTeamRewardRenderer::OnClick() {
    auto* reward = FindReward();
    if (!reward) {
        Refresh();
        return;
    }
    if (Yarn().IsClaimedTeamReward(rewardIndex)) {
        Toast::ShowTerm("KittyTeamEvent/team_reward_claimed_tooltip");
        return;
    }

    // If the chest needs 500 points and the team has 420, the tooltip's title names the missing
    // 80.
    int32_t missingPoints = reward->points - Yarn().Points();
    if (missingPoints > 0) {
        auto title = StringExtensions::SwapPlaceholders(Words::Translate("KittyTeamEvent/team_reward_tooltip_title"),
                                                        {std::to_string(missingPoints)});
        RewardContainerTooltip::ShowDefaultTooltip(reward->rewards, chestImage->Object(), TooltipPosition::Top, title);
        return;
    }
    // The team has enough points here, but a player who added none can't claim.
    if (Yarn().IndividualPoints() == 0) {
        Toast::ShowTerm("KittyTeamEvent/contribution_needed_tooltip");
        return;
    }

    Yarn().ClaimReward(rewardIndex);
}
