#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/FancyTitle.h"
#include "Features/Collection/PuzzleCollectionState.h"
#include "View/Collection/CollectionCardView.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardRenderer.h"

// Celebrates a completed picture of the album: its pieces fly together from all sides, then the gift appears. The player already owns the
// gift when the popup opens.
class CollectionSetCompletedPopup : public Popup {
public:
    Ref<CollectionCardView> cardView;
    Ref<Slider> progressSlider;
    Ref<SceneObject> imgCheck, particleHolder, parentRewardHolder, rewardHolder, lblClaim;
    Ref<FancyTitle> title;
    TemplateRef celebrateVfx;

    static Ref<CollectionSetCompletedPopup> Show(const CollectionSet& collectionSet);

private:
    void OnStart() override;
    Routine Celebrate();
    Routine PutTogether();
    Routine ShowGift();
    void OnBackgroundClicked();

    CollectionSet _collectionSet;
    Ref<RewardRenderer> _rewardRenderer;
    bool _canClose = false;
};
