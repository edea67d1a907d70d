#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// A domino tile with two ranks. A tile from the stock has only one rank, and its second half is empty.
class DominoCardViewRenderer : public TwoRankCardViewRenderer {
public:
    void SetProperImages() override;
};
