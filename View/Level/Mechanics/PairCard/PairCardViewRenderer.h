#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// View of a cactus at one of its sizes, or of a watering can.
class PairCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> pairCardBg, pairCardFront;

    void Initialize() override;
    void TriggerDataRefresh() override;
    void AnimateImageScale();  // for a cactus that was watered, or for cards that an undo has brought back
};
