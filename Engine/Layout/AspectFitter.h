#pragma once

#include "Engine/Scene/Component.h"

// As large as fits into its parent with this shape.
class AspectFitter : public Component {
public:
    float ratio = 1;  // width by height
    bool covers = false;  // the whole parent, and beyond it

private:
    void OnLayout() override;
};
