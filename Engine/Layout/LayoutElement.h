#pragma once

#include "Engine/Scene/Component.h"

// What a child tells the group above: a wish that goes before all others, tweened as one likes; or to be left alone.
class LayoutElement : public Component {
public:
    float preferredWidth = -1, preferredHeight = -1;  // below 0: none
    bool ignoreLayout = false;
};
