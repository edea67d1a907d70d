#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"

// A row of small marks, one for each thing that has arrived or each move that has passed. Those that don't fit side by side
// stand closer.
class ProgressUnits final : public Component {
public:
    TemplateRef unit;

    void SetTotal(int total);
    void Show(int count, float duration);  // the first so many have their full width; 0: at once
};
