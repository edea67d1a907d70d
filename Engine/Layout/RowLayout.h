#pragma once

#include "Engine/Layout/LayoutGroup.h"

// Children beside or below each other. A negative spacing makes them overlap.
class RowLayout : public LayoutGroup {
public:
    float spacing = 0;
    bool isVertical = false;
    bool isReversed = false;
    bool controlsSize = true;  // children get the size they wish for; otherwise they keep theirs
    bool expands = false;      // and share what is left
    bool pilesUp = false;      // those that would stick out at the start lie there on one pile

    Vector2 PreferredSize() const override;

private:
    void Arrange() override;
};
