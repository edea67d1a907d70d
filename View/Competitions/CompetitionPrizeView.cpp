#include "View/Competitions/CompetitionPrizeView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(CompetitionPrizeView, Component, chest, chestName, hasOneChest, rewardHolder, OnClick)

std::string CompetitionPrizeView::ChestSprite(const CompetitionPrize& prize) const {
    if (!chest)
        return "";
    return hasOneChest ? chestName : Compose(chestName, prize.rewardIndex);
}

// Shows the prize for a place, or nothing if the place wins nothing. A prize without a chest is shown by its first reward, and a tap shows
// all of them.
void CompetitionPrizeView::Show(const CompetitionPrize* prize) {
    _rewards = prize ? prize->rewards : Rewards();
    Object().SetActive(!_rewards.empty());
    if (_rewards.empty())
        return;

    if (chest) {
        chest->SetSprite(ChestSprite(*prize));
        return;
    }
    rewardHolder->DestroyChildren();
    RewardRenderer::Make(_rewards.front(), rewardHolder)->Object().SetSize(rewardHolder->Size());
}

void CompetitionPrizeView::OnClick() { RewardContainerTooltip::ShowDefaultTooltip(_rewards, Object(), TooltipPosition::Bottom); }
