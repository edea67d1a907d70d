#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// Its hem shows the colour, so it needs no suit.
class StrictlyColorCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> smallNumberImg;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
};
