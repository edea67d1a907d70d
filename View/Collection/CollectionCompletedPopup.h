#pragma once

#include "Engine/Layout/RadialLayout.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardRenderer.h"

// The album is full: its pictures gather in a circle, whirl into each other, and lie around the gifts that come out. They are credited
// before.
class CollectionCompletedPopup : public Popup {
public:
    TemplateRef cardTemplate, confettiVfx, preRewardVfx;
    Ref<RadialLayout> radialLayout;
    Ref<SceneObject> cardHolder, tapToClaim;
    Ref<FancyTitle> lblTitle;
    Ref<SceneObject> uniqueTransformHolder;
    std::vector<Ref<SceneObject>> tempRewardsHolder;  // of all other gifts

    static Ref<CollectionCompletedPopup> Show();

private:
    void OnStart() override;
    void OnClose() override;
    Routine Celebrate();
    Routine GatherPictures();
    void SpreadPictures();
    Routine ShowGifts();
    void OnTap();

    std::vector<Ref<RewardRenderer>> _rewardRenderers;
    bool _canBeClosed = false;
};
