#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A veil over a card that its ropes hold back. Not shown on ice.
class RopePointCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> state;
    float TargetAlpha = 160 / 255.0f;

    void UpdateView() override;

private:
    void OnAttached() override { _shown = -1; }

    float _shown = -1;  // the alpha that it has, or is changing to
};
