#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Keeps a card in a cloud face down. SemaphoreCloudViewRenderer draws the cloud itself, above all cards.
class SemaphoreCloudHiddenEffectView final : public BaseCardEffectView {
public:
    void UpdateView() override {}
    bool CanRevealCard() const override { return !CardEffect->IsActive(); }
};
