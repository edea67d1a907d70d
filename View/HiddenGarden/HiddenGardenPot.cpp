#include "View/HiddenGarden/HiddenGardenPot.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "View/Common/Toast.h"
#include "View/HiddenGarden/HiddenGardenPopup.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(HiddenGardenPotRenderer, Component, potImage, lblStage, stageHolder, btnClaim, imgCheck, OnClick)

static HiddenGardenModel& Model() { return HiddenGardenModel::Instance(); }

void HiddenGardenPotRenderer::SetStage(int32_t stage) {
    constexpr int32_t Plants = 8;
    _stage = stage;
    potImage->SetSprite("pot_" + std::to_string(stage % Plants));
    lblStage->SetText(Words::Translate("HiddenGarden/stage_" + std::to_string(stage)));
    ShowState();
}

void HiddenGardenPotRenderer::ShowState() {
    bool isClaimed = Model().HasClaimed(_stage);
    bool isReady = Model().CanClaim(_stage) && !isClaimed;
    imgCheck->SetActive(isClaimed);
    btnClaim->SetActive(isReady);
    stageHolder->SetActive(!isClaimed && !isReady);
}

// Replaces the name of the bed by the button that collects the gifts. Does nothing if the player has already collected the gifts, which is
// possible during the animation of the last card.
Routine HiddenGardenPotRenderer::OnComplete() {
    if (Model().HasClaimed(_stage))
        co_return;

    co_await Tween::Scale(stageHolder, 0, 0.4f);
    ShowState();  // hides the name and shows the button
    stageHolder->SetLocalScale(1);  // for the next time that it is visible
    if (!btnClaim->IsActiveSelf())
        co_return;

    btnClaim->SetLocalScale(0);
    co_await TweenExtensions::DOFullScale(btnClaim, Vector3::All(1.05f), 0.2f, 0.1f);
}

// Collects the gifts in the pot if its bed is completed. Otherwise, shows what the player will get.
void HiddenGardenPotRenderer::OnClick() {
    if (Model().HasClaimed(_stage)) {
        Toast::ShowTerm("HiddenGarden/pot_claimed");
        return;
    }
    if (Model().CanClaim(_stage)) {
        Claim();
        return;
    }

    auto& state = *Model().State();
    auto stage = static_cast<size_t>(_stage);
    if (stage >= state.settings->tables.size())
        return;

    bool isCurrentStage = state.CurrentTableNum == _stage;
    auto title = isCurrentStage ? Words::Translate("HiddenGarden/pot_current_stage") : std::string();
    RewardContainerTooltip::ShowDefaultTooltip(state.settings->tables[stage].rewards, potImage->Object(), TooltipPosition::Top, title);
}

// Gives the player the gifts in the pot. They rise out of it, but album packs open in another popup.
void HiddenGardenPotRenderer::Claim() {
    auto rewards = Model().Claim(_stage);
    ShowState();
    imgCheck->SetLocalScale(0);
    TweenExtensions::DOFullScale(imgCheck, Vector3::All(1.05f), 0.2f, 0.1f);

    auto popup = Object().FindInAncestors<HiddenGardenPopup>();
    bool hasAlbumPack = RewardViewUtility::ForceRewardsPopup(rewards);
    if (hasAlbumPack)
        RewardsPopup::Show(rewards, {}, {.term = "", .animate = false, .flyToPlayButton = false});
    else
        RewardViewUtility::FlyMultipleRewards(rewards, popup->Object(), potImage->Object(), /*cellWidth=*/100);
}
