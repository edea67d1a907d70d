#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/FancyTitle.h"
#include "Features/Collection/PuzzleCollectionState.h"
#include "View/Collection/CollectionCardView.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardHeader.h"

// Celebrates a completed picture of the album: its pieces fly together from all sides, then the gift appears. The player already owns the
// gift when the popup opens. But the counters of the home screen don't show it until it flies there (`held`).
class CollectionSetCompletedPopup : public Popup {
public:
    Ref<CollectionCardView> cardView;
    Ref<Slider> progressSlider;
    Ref<SceneObject> imgCheck, particleHolder, parentRewardHolder, rewardHolder, lblClaim;
    Ref<FancyTitle> title;
    TemplateRef celebrateVfx;

    static Ref<CollectionSetCompletedPopup> Show(const CollectionSet& collectionSet, HeldGifts held);

private:
    void OnStart() override;
    Routine Celebrate();
    Routine AssemblePicture();
    Routine ShowGift();
    void OnBackgroundClicked();

    CollectionSet _collectionSet;
    Ref<RewardRenderer> _rewardRenderer;
    HeldGifts _held;
    bool _canClose = false;
};
