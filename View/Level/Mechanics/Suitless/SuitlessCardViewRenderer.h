#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// A card with a rank on a face of both colours.
class SuitlessCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> smallNumberImg;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
};
