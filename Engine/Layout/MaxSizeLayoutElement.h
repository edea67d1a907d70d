#pragma once

#include "Engine/Scene/Component.h"

// Limits the preferred size of the LayoutElement on the same object once the object is larger. 0 means no limit.
class MaxSizeLayoutElement : public Component {
public:
    float maxWidth = 0, maxHeight = 0;

private:
    void OnLateUpdate() override;
};
