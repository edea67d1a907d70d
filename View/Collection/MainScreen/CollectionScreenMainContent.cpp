#include "View/Collection/MainScreen/CollectionScreenMainContent.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Utility/Log.h"
#include "View/Collection/MainScreen/CollectionCraftPopup.h"
#include "View/Collection/MainScreen/PuzzleCollectionTutorialPopup.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(CollectionScreenMainContent, Component, imgHeader, cards, lblCollectionName, lblTime, lblProgress, sliderProgress,
          mainRewardsHolder, mainRewardsChest, OnCraftCollectionClicked, OnBtnInfoClicked, OnMainRewardChestClicked)

static CollectionModel& Album() { return CollectionModel::Instance(); }

// Shows the album: its name, the gifts for completing it, and all its pictures.
void CollectionScreenMainContent::OnStarted() {
    for (auto& picture : imgHeader)
        picture->SetSprite(CollectionResourceManagement::GetHeaderSprite(Album().SkinName()));
    lblCollectionName->SetText(Album().GetLocalizedThemeName());
    for (auto& reward : RewardRenderer::MakeAll(Album().CurrentRewards(), mainRewardsHolder)) {
        reward->Object().SetSize({mainRewardsHolder->Size().y, mainRewardsHolder->Size().y});
        reward->Interactable(true);
    }

    std::vector<std::any> setIds;  // ids instead of pointers, because the records may be replaced
    for (auto& set : Album().State()->Sets)
        setIds.emplace_back(set.Id);
    cards->SetItems(std::move(setIds));

    Album().OnCollectionUpdated.Subscribe(*this, [this] { _mustRedraw = true; });
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CollectionScreenMainContent::UpdateTime);
    UpdateProgress();
    UpdateTime();
}

void CollectionScreenMainContent::OnLateUpdate() {
    if (!_mustRedraw)
        return;

    _mustRedraw = false;
    UpdateProgress();
    cards->RefreshVisible();
}

void CollectionScreenMainContent::UpdateProgress() {
    int foundPieces = Album().GetFoundPieces();
    int allPieces = Album().GetTotalPieces();
    lblProgress->SetText(Compose(foundPieces, '/', allPieces));
    float progress = allPieces > 0 ? static_cast<float>(foundPieces) / static_cast<float>(allPieces) : 0;
    TweenExtensions::DoSlide(sliderProgress, progress, 0.4f);
}

void CollectionScreenMainContent::UpdateTime() {
    if (auto* album = Album().State())
        lblTime->SetText(GetEventTimeLabel(album->Settings.endTimestamp));
}

void CollectionScreenMainContent::OnCraftCollectionClicked() { CollectionCraftPopup::Show(); }

void CollectionScreenMainContent::OnBtnInfoClicked() { PuzzleCollectionTutorialPopup::Show(); }

void CollectionScreenMainContent::OnMainRewardChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(Album().CurrentRewards(), *mainRewardsChest, TooltipPosition::Bottom);
}
