#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"

#include <optional>
#include <vector>

// Shows the conditions of an element as a row of icons. When a condition is met, its icon shrinks, and the row closes the gap.
class ConditionRow : public Component {
public:
    Ref<RowLayout> layout;  // the RowLayout that contains this row; can be its own
    TemplateRef sign;  // template of an icon; its LayoutElement sets how wide its place in the row is
    float spacing = 0;  // between two icons

    Ref<SceneObject> Add();
    void Show(size_t index, bool isOpen, float duration);  // the first call doesn't animate
    Ref<SceneObject> Sign(size_t index) const { return _signs.at(index).place->Object(); }

private:
    struct Shown {
        Ref<LayoutElement> place;
        float width;
        std::optional<bool> isOpen;  // or is changing to it
    };
    std::vector<Shown> _signs;
};
