#pragma once

#include "Engine/Layout/LayoutGroup.h"

// Arranges its children in a row or a column. With a negative spacing they overlap.
class RowLayout : public LayoutGroup {
public:
    float spacing = 0;
    bool isVertical = false;
    bool isReversed = false;
    bool controlsSize = true;  // gives children their preferred size; otherwise they keep their current size
    bool expands = false;      // distributes the remaining space among the children
    bool pilesUp = false;      // moves children that would begin before the group to its start, on top of each other

    Vector2 PreferredSize() const override;

private:
    void Arrange() override;
};
