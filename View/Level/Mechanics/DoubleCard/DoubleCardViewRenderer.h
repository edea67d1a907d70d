#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// Two cards sewn together. Each half shows its own rank large and the other one small.
class DoubleCardViewRenderer : public TwoRankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallMainRank, smallOtherRank;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
    // For effects that are drawn over that corner. The other small rank stays, because such effects often hide the large one.
    static void HideSmallMainRank(CardViewRenderer& card);
};
