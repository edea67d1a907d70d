#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A question mark on a covered card that is a surprise.
class RandomCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> backgroundImage, questionMarkImage;

    void UpdateView() override;

private:
    void OnAttached() override;
    void PlayRevealAnimation();

    bool _isShown = false;
};
