#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// Two cards sewn together: each half shows its rank large, and the other's small.
class DoubleCardViewRenderer : public TwoRankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallMainRank, smallOtherRank;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
    // An effect lies over that corner. The other small rank stays: such effects often hide its large one.
    static void HideSmallMainRank(CardViewRenderer& card);
};
