#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// Two cards sewn together. Each half shows its own rank large and the rank of the other half small.
class DoubleCardViewRenderer : public TwoRankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallMainRank, smallOtherRank;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
    // For effects that are drawn over this small rank. The other small rank stays visible, because such effects often cover the large one.
    static void HideSmallMainRank(CardViewRenderer& card);
};
