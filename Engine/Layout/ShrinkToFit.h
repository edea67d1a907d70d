#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Vector.h"

// Drawn smaller as a whole where its parent has less room than this; larger only as far as it may.
class ShrinkToFit : public Component {
public:
    Vector2 room{1080, 1920};  // zero: as much as its content takes
    float largest = 1;
    bool fills = false;  // the whole parent, all the same

private:
    void OnEnabled() override { OnLayout(); }  // what starts below it, such as a list, finds its room
    void OnLayout() override;
};
