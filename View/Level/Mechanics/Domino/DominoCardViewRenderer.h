#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// A tile with two fields. One from the stock leaves the second field empty.
class DominoCardViewRenderer : public TwoRankCardViewRenderer {
public:
    void SetProperImages() override;
};
