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

// Shows the player's points on the way to the next gift, and below them the list of all gifts.
void MiniGameMilestonesInfoPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &MiniGameMilestonesInfoPopup::UpdateTime);
    UpdateTime();
    title->SetText(_miniGame->GetTitle());

    int points = _miniGame->GetCurrentPoints();
    int neededPoints = std::max(1, _miniGame->GetNextMilestonePoints());
    sliderProgress->SetValue(static_cast<float>(points) / static_cast<float>(neededPoints));
    lblProgress->SetText(Compose(points, "/", neededPoints));
    currencyImage->SetSprite(_miniGame->GetCurrencySpriteName());

    int currentMilestone = _miniGame->GetCurrentRewardIndex();
    if (rewardHolder)  // empty in the popups of games that always show a chest
        MiniGameMilestoneRenderer::ShowGift(*_miniGame, _miniGame->GetCurrentMilestone(), currentMilestone, *chestImage, *rewardHolder);
    else
        chestImage->SetSprite(_miniGame->GetMilestoneChestImage(currentMilestone));
    UpdateMilestoneList();
}

void MiniGameMilestonesInfoPopup::UpdateTime() { lblTime->SetText(GetEventTimeLabel(_miniGame->GetEndTimestamp())); }

// Lists all gifts, with the last one on top, and scrolls to the next one.
void MiniGameMilestonesInfoPopup::UpdateMilestoneList() {
    auto milestones = _miniGame->GetMilestonesList();
    std::vector<std::any> rows;
    for (size_t i = milestones.size(); i-- > 0;)  // the last one on top
        rows.emplace_back(OneMilestoneData{.Owner = _miniGame,
                                           .Milestone = milestones[i],
                                           .number = static_cast<int>(i) + 1,
                                           .isFirst = i == 0,
                                           .isLast = i + 1 == milestones.size()});

    int currentRow = static_cast<int>(rows.size()) - 1 - _miniGame->GetCurrentRewardIndex();  // the list is in reverse order
    lstMilestones->SetItems(std::move(rows));
    lstMilestones->ShowItem(currentRow, /*alignment=*/0.5f);  // in the middle of the visible part
}

void MiniGameMilestonesInfoPopup::OnChestImageClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_miniGame->GetCurrentMilestone().rewards, chestImage->Object(), TooltipPosition::Bottom);
}

// ---- Row

// Shows a gift as a chest. Some games show it as it is if it is a single reward.
void MiniGameMilestoneRenderer::ShowGift(const IMiniGame& game, const MiniGameMilestone& milestone, int index, AtlasImage& chest,
                                         SceneObject& holder) {
    bool showsReward = game.ForceShowExactOneReward() && milestone.rewards.size() == 1;  // instead of a chest
    holder.DestroyChildren();
    chest.Object().SetActive(!showsReward);
    chest.SetSprite(game.GetMilestoneChestImage(index));
    if (!showsReward)
        return;

    if (auto reward = RewardRenderer::Make(milestone.rewards.front(), holder)) {
        reward->Object().SetSize(holder.Size());
        reward->ShowSingleUnit = false;
        reward->Refresh();
    }
}

// Shows a gift and its number. It looks different if the player already has it, if it comes next, or if it is still locked.
void MiniGameMilestoneRenderer::OnDataChanged() {
    struct Look {
        const char *background, *numberColour;
    };
    constexpr Look Claimed{"position_bg_completed", "#FFF3DC"};
    constexpr Look Current{"position_bg_current", "#2B2142"};
    constexpr Look Locked{"position_bg_locked", "#2B2142"};

    auto* data = DataAs<OneMilestoneData>();
    if (!data)
        return;

    int index = data->number - 1;
    int currentIndex = data->Owner->GetCurrentRewardIndex();
    bool isClaimed = index < currentIndex;
    bool isCurrent = index == currentIndex;
    Look look = Locked;
    if (isClaimed)
        look = Claimed;
    else if (isCurrent)
        look = Current;

    // Threads connect each gift with its neighbours. The last gift is at the top of the list.
    auto& threadAbove = topVertSeparator;
    auto& threadBelow = topBottomSeparator;
    threadAbove->SetActive(!data->isLast);
    threadBelow->SetActive(!data->isFirst);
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
