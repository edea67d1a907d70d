#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A veil over a card that can't be played yet because of its ropes. Not shown on a frozen card.
class RopePointCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> state;
    float TargetAlpha = 160 / 255.0f;

    void UpdateView() override;

private:
    void OnAttached() override { _shownAlpha = -1; }

    float _shownAlpha = -1;  // the alpha that the veil has, or is changing to; -1: not shown yet
};
