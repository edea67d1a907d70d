#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A cactus of some size, or a watering can.
class PairCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> pairCardBg, pairCardFront;

    void Initialize() override;
    void TriggerDataRefresh() override;
    void AnimateImageScale();  // it has been watered, or is back
};
