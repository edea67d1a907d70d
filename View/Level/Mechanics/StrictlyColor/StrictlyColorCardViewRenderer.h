#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// A card that shows a coloured border instead of a suit.
class StrictlyColorCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> smallNumberImg;

    void SetProperImages() override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;
};
