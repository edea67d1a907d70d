#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"

#include <optional>
#include <vector>

// Shows the conditions of an element as a row of icons. When a condition is met, its icon shrinks, and the row closes the gap.
class ConditionRow : public Component {
public:
    Ref<RowLayout> layout;  // the RowLayout that contains this row; if there is none, the row's own
    TemplateRef sign;  // template of an icon; its LayoutElement sets the icon's width in the row
    float spacing = 0;  // between two icons

    Ref<SceneObject> Add();
    void Show(size_t index, bool isOpen, float duration);  // isOpen: the condition isn't met yet; the first call doesn't animate
    Ref<SceneObject> Sign(size_t index) const { return _signs.at(index).layoutElement->Object(); }

private:
    struct Shown {
        Ref<LayoutElement> layoutElement;
        float width;
        std::optional<bool> isOpen;  // what the icon shows, or is changing to; empty before the first Show()
    };
    std::vector<Shown> _signs;
};
