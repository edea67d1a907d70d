#pragma once

#include "Engine/Scene/Component.h"

// Tells the layout group of the parent which size its object prefers. This overrides the size of the content, and can be animated. With
// ignoreLayout, the group doesn't move or resize the object.
class LayoutElement : public Component {
public:
    float preferredWidth = -1, preferredHeight = -1;  // below 0: no preference
    bool ignoreLayout = false;
};
