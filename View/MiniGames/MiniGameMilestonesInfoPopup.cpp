#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/LiveEvents/IMiniGame.h"
#include "Utility/Log.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Tooltips/RewardContainerTooltip.h"

#include <algorithm>

COMPONENT(MiniGameMilestonesInfoPopup, Popup, lblTime, title, lblProgress, sliderProgress, currencyImage, chestImage, rewardHolder,
          lstMilestones, OnChestImageClicked)
COMPONENT(MiniGameMilestoneRenderer, SpoolRenderer, lblIndex, chestImage, imgCheck, imgLock, bgPosition, topVertSeparator,
          topBottomSeparator, currentPositionParticles, btnTooltip, rewardHolder, OnRewardClicked)

// ---- Popup

Ref<MiniGameMilestonesInfoPopup> MiniGameMilestonesInfoPopup::Show(const IMiniGame& game) {
    return Open("UI/Popup/HomeScreen/MiniGames/MiniGamesMilestonesInfoPopup", game);
}

Ref<MiniGameMilestonesInfoPopup> MiniGameMilestonesInfoPopup::ShowTreasuryOffer(const IMiniGame& game) {
    return Open("UI/Popup/HomeScreen/MiniGames/TreasuryOfferMilestonesInfoPopup", game);
}

Ref<MiniGameMilestonesInfoPopup> MiniGameMilestonesInfoPopup::ShowHappyMeal(const IMiniGame& game) {
    return Open("UI/Popup/HomeScreen/MiniGames/HappyMealMilestoneInfoPopup", game);
}

Ref<MiniGameMilestonesInfoPopup> MiniGameMilestonesInfoPopup::Open(std::string_view path, const IMiniGame& game) {
    auto popup = FromTemplate<MiniGameMilestonesInfoPopup>(path);
    popup->_miniGame = &game;
    return popup;
}

void MiniGameMilestonesInfoPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &MiniGameMilestonesInfoPopup::UpdateTime);
    UpdateTime();
    title->SetText(_miniGame->GetTitle());
    int points = _miniGame->GetCurrentPoints(), needed = std::max(1, _miniGame->GetNextMilestonePoints());
    sliderProgress->SetValue(static_cast<float>(points) / static_cast<float>(needed));
    lblProgress->SetText(Compose(points, "/", needed));
    currencyImage->SetSprite(_miniGame->GetCurrencySpriteName());
    int current = _miniGame->GetCurrentRewardIndex();
    if (rewardHolder)
        MiniGameMilestoneRenderer::ShowGift(*_miniGame, _miniGame->GetCurrentMilestone(), current, *chestImage, *rewardHolder);
    else
        chestImage->SetSprite(_miniGame->GetMilestoneChestImage(current));
    UpdateMilestoneList();
}

void MiniGameMilestonesInfoPopup::UpdateTime() { lblTime->SetText(GetEventTimeLabel(_miniGame->GetEndTimestamp())); }

void MiniGameMilestonesInfoPopup::UpdateMilestoneList() {
    auto milestones = _miniGame->GetMilestonesList();
    std::vector<std::any> rows;
    for (size_t i = milestones.size(); i-- > 0;)
        rows.emplace_back(OneMilestoneData{_miniGame, milestones[i], static_cast<int>(i) + 1, i == 0, i + 1 == milestones.size()});
    int currentRow = static_cast<int>(rows.size()) - 1 - _miniGame->GetCurrentRewardIndex();
    lstMilestones->SetItems(std::move(rows));
    lstMilestones->ShowItem(currentRow, 0.5f);
}

void MiniGameMilestonesInfoPopup::OnChestImageClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_miniGame->GetCurrentMilestone().rewards, chestImage->Object(), TooltipPosition::Bottom);
}

// ---- Row

void MiniGameMilestoneRenderer::ShowGift(const IMiniGame& game, const MiniGameMilestone& milestone, int index, AtlasImage& chest,
                                         SceneObject& holder) {
    bool isItself = game.ForceShowExactOneReward() && milestone.rewards.size() == 1;
    holder.DestroyChildren();
    chest.Object().SetActive(!isItself);
    chest.SetSprite(game.GetMilestoneChestImage(index));
    if (!isItself)
        return;
    if (auto cell = RewardRenderer::Make(milestone.rewards.front(), holder)) {
        cell->Object().SetSize(holder.Size());
        cell->ShowSingleUnit = false;
        cell->Refresh();
    }
}

void MiniGameMilestoneRenderer::OnDataChanged() {
    struct Look {
        const char *background, *numberColour;
    };
    constexpr Look Looks[] = {{"position_bg_completed", "#FFF3DC"}, {"position_bg_current", "#2B2142"}, {"position_bg_locked", "#2B2142"}};

    auto* data = DataAs<OneMilestoneData>();
    if (!data)
        return;
    int index = data->number - 1, current = data->Owner->GetCurrentRewardIndex();
    bool isClaimed = index < current, isCurrent = index == current;
    auto& look = Looks[isClaimed ? 0 : isCurrent ? 1 : 2];
    topVertSeparator->SetActive(!data->isLast);
    topBottomSeparator->SetActive(!data->isFirst);
    lblIndex->SetText(std::to_string(data->number));
    lblIndex->colour = Colour::Of(look.numberColour);
    bgPosition->SetSprite(look.background);
    imgCheck->SetActive(isClaimed);
    imgLock->SetActive(!isClaimed && !isCurrent);
    currentPositionParticles->SetActive(isCurrent);
    btnTooltip->SetActive(!isClaimed);
    ShowGift(*data->Owner, data->Milestone, index, *chestImage, *rewardHolder);
}

void MiniGameMilestoneRenderer::OnRewardClicked() {
    if (auto* data = DataAs<OneMilestoneData>())
        RewardContainerTooltip::ShowDefaultTooltip(data->Milestone.rewards, chestImage->Object(), TooltipPosition::Bottom);
}
