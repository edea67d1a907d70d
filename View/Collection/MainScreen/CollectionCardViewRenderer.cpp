#include "View/Collection/MainScreen/CollectionCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Utility/Log.h"
#include "View/Collection/MainScreen/CollectionCardPopup.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(CollectionCardViewRenderer, SpoolRenderer, myView, rewardHolder, imgCheck, imgNew, progressSlider, lblProgress, lblName,
          OnImageClicked)

// Shows a picture of the album with the gift for it, and how many of its pieces the player has found.
void CollectionCardViewRenderer::OnDataChanged() {
    auto* album = CollectionModel::Instance().State();
    auto* set = album ? album->GetSetById(*DataAs<int32_t>()) : nullptr;
    if (!set)
        return;

    myView->Initialize(*set);
    lblName->SetTerm(CollectionResourceManagement::GetSetTerm(set->Id, album->Settings.themeKey));
    if (_shownReward != set->Id) {
        _shownReward = set->Id;
        rewardHolder->DestroyChildren();
        if (auto reward = RewardRenderer::Make(set->Reward, rewardHolder))
            reward->Object().SetSize(rewardHolder->Size());
    }

    int foundPieces = set->CountFound();
    int allPieces = static_cast<int>(set->Pieces.size());
    progressSlider->Object().SetActive(!set->IsComplete());
    progressSlider->SetValue(static_cast<float>(foundPieces) / static_cast<float>(allPieces));
    lblProgress->SetText(Compose(foundPieces, '/', allPieces));

    imgCheck->SetActive(set->IsComplete());
    bool hasNewPiece = std::any_of(set->Pieces.begin(), set->Pieces.end(), [](auto& piece) { return piece.IsNew; });
    imgNew->SetActive(hasNewPiece);
}

void CollectionCardViewRenderer::OnImageClicked() { CollectionCardPopup::Show(*DataAs<int32_t>()); }
