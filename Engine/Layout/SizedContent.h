#pragma once

#include "Utility/Vector.h"

// Whoever knows how large it would like to be: texts, groups that fit themselves to what they hold.
class SizedContent {
public:
    virtual Vector2 PreferredSize() const = 0;  // below 0: no wish along that axis

protected:
    ~SizedContent() = default;
};
