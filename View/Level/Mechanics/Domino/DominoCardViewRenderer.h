#pragma once

#include "View/Level/Cards/TwoRankCardViewRenderer.h"

// A domino tile with two ranks. Drawn from the stock it has only one, and its second half is empty.
class DominoCardViewRenderer : public TwoRankCardViewRenderer {
public:
    void SetProperImages() override;
};
