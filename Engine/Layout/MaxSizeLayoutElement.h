#pragma once

#include "Engine/Scene/Component.h"

// Caps the wish of the layout element beside it once its rectangle has grown beyond. 0: no cap.
class MaxSizeLayoutElement : public Component {
public:
    float maxWidth = 0, maxHeight = 0;

private:
    void OnLateUpdate() override;
};
