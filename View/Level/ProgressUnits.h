#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"

// A row of small marks, one for each thing that is to arrive or each move to wait for. Those that don't fit side by side stand
// closer.
class ProgressUnits final : public Component {
public:
    TemplateRef unit;

    void SetTotal(int total);
    // The first so many are full, the others empty; 0: at once. With an interval they change one after the other.
    void Show(int count, float duration, float interval = 0);
};
