#include "View/Collection/MainScreen/CollectionCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Collection/CollectionResourceManagement.h"
#include "Utility/Log.h"
#include "View/Collection/MainScreen/CollectionCardPopup.h"
#include "View/Rewards/RewardRenderer.h"

COMPONENT(CollectionCardViewRenderer, SpoolRenderer, myView, rewardHolder, imgCheck, imgNew, progressSlider, lblProgress, lblName,
          OnImageClicked)

void CollectionCardViewRenderer::OnDataChanged() {
    auto* album = CollectionModel::Instance().State();
    auto* set = album ? album->GetSetById(*DataAs<int32_t>()) : nullptr;
    if (!set)
        return;
    myView->Initialize(*set);
    lblName->SetTerm(CollectionResourceManagement::GetSetTerm(set->Id, album->Settings.themeKey));
    if (std::exchange(_shownReward, set->Id) != set->Id) {
        rewardHolder->DestroyChildren();
        if (auto cell = RewardRenderer::Make(set->Reward, rewardHolder))
            cell->Object().SetSize(rewardHolder->Size());
    }
    auto found = set->CountFound(), all = static_cast<int>(set->Pieces.size());
    progressSlider->Object().SetActive(!set->IsComplete());
    progressSlider->SetValue(static_cast<float>(found) / static_cast<float>(all));
    lblProgress->SetText(Compose(found, '/', all));
    imgCheck->SetActive(set->IsComplete());
    imgNew->SetActive(std::any_of(set->Pieces.begin(), set->Pieces.end(), [](auto& piece) { return piece.IsNew; }));
}

void CollectionCardViewRenderer::OnImageClicked() { CollectionCardPopup::Show(*DataAs<int32_t>()); }
