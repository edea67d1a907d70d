#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A question mark on a covered card. Its face stays a surprise until it is uncovered.
class RandomCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> backgroundImage, questionMarkImage;

    void UpdateView() override;

private:
    void OnAttached() override;
    void PlayRevealAnimation();

    bool _isShown = false;
};
