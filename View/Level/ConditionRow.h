#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"

#include <optional>
#include <vector>

// The conditions of an element as a row of signs. One that is met shrinks out of it, and the row closes up.
class ConditionRow : public Component {
public:
    Ref<RowLayout> layout;  // that lies around them, or around more
    TemplateRef sign;  // with a LayoutElement as wide as its place in the row
    float spacing = 0;  // between two of them

    Ref<SceneObject> Add();
    void Show(size_t index, bool isOpen, float duration);  // at once the first time
    Ref<SceneObject> Sign(size_t index) const { return _signs.at(index).place->Object(); }

private:
    struct Shown {
        Ref<LayoutElement> place;
        float width;
        std::optional<bool> isOpen;  // or changing to it
    };
    std::vector<Shown> _signs;
};
