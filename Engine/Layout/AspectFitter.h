#pragma once

#include "Engine/Scene/Component.h"

// Makes its object as large as its parent allows, with a fixed aspect ratio.
class AspectFitter : public Component {
public:
    float ratio = 1;  // width divided by height
    bool covers = false;  // covers the whole parent, even if the object is then larger

private:
    void OnLayout() override;
};
