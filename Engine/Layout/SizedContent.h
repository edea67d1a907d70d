#pragma once

#include "Utility/Vector.h"

// Interface of components that have a preferred size, such as texts and layout groups.
class SizedContent {
public:
    virtual Vector2 PreferredSize() const = 0;  // below 0: no preference on that axis

protected:
    ~SizedContent() = default;
};
