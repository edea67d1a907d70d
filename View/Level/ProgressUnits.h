#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"

// A row of small marks that shows a count, for example the moves until something happens. If there is no room for all marks side by side,
// they move closer together.
class ProgressUnits final : public Component {
public:
    TemplateRef unit;

    void SetTotal(int total);
    // Fills the first `count` marks and empties the others. Both times are in seconds. If the duration is 0, the marks change at once. With
    // an interval, they change one after the other.
    void Show(int count, float duration, float interval = 0);
};
