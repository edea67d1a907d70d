#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/FancyTitle.h"
#include "Features/Collection/PuzzleCollectionState.h"
#include "View/Collection/CollectionCardView.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardRenderer.h"

// A picture is full: its pieces come from all around and find each other, and there is its gift. It is credited before.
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
