#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// A card with a border in its colour, so it doesn't show a suit.
class StrictlyColorCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> smallNumberImg;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
};
