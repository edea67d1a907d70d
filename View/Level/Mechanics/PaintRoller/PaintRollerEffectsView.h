#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// A paint roller that rolls over the card whenever the card gets a new rank.
class PaintRollerEffectsView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> rollerImage, frameImage;
    Ref<SceneObject> endPosition;

    void UpdateView() override;

private:
    void OnAttached() override;
    void Paint();

    Vector3 _restingPosition;
    CardRankInfo _shownRank = CardRankInfo::None();
};
