#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A card in a cloud lies face down. The cloud itself is drawn above all cards.
class SemaphoreCloudHiddenEffectView final : public BaseCardEffectView {
public:
    void UpdateView() override {}
    bool CanRevealCard() const override { return !CardEffect->IsActive(); }
};
