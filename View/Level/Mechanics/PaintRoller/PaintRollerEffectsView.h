#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// A roller that runs over the card whenever it paints a new rank.
class PaintRollerEffectsView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> rollerImage, frameImage;
    Ref<SceneObject> endPosition;

    void UpdateView() override;

private:
    void OnAttached() override;
    void Paint();

    Vector3 _rest;
    CardRankInfo _shown = CardRankInfo::None();
};
