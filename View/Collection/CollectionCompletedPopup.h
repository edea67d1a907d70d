#pragma once

#include "Engine/Layout/RadialLayout.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/FancyTitle.h"
#include "Engine/Tweens/Tween.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardHeader.h"

struct CollectionSet;

// Celebrates a completed album: its pictures gather in a circle and whirl into the middle, then the gifts appear between the pictures. The
// player already owns the gifts when the popup opens. But the counters of the home screen don't show them until they fly there (`held`).
class CollectionCompletedPopup : public Popup {
public:
    TemplateRef cardTemplate, confettiVfx, preRewardVfx;
    Ref<RadialLayout> radialLayout;
    Ref<SceneObject> cardHolder, tapToClaim;
    Ref<FancyTitle> lblTitle;
    Ref<SceneObject> uniqueTransformHolder;
    std::vector<Ref<SceneObject>> tempRewardsHolder;  // places of the gifts, except for the one in uniqueTransformHolder

    static Ref<CollectionCompletedPopup> Show(HeldGifts held);

private:
    void OnStart() override;
    void OnClose() override;
    Routine Celebrate();
    Routine GatherPictures();
    Tween FlyPictureTo(Ref<SceneObject> place, const CollectionSet& set);
    void SpreadPictures();
    Routine ShowGifts();
    void OnTap();

    std::vector<Ref<RewardRenderer>> _rewardRenderers;
    HeldGifts _held;
    bool _canBeClosed = false;
};
