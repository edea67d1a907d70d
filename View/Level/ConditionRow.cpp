#include "View/Level/ConditionRow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(ConditionRow, Component, layout, sign, spacing)

Ref<SceneObject> ConditionRow::Add() {
    auto icon = SceneObject::FromTemplate(sign, Object());
    auto layoutElement = icon->Get<LayoutElement>();
    _signs.push_back({layoutElement, layoutElement->preferredWidth + spacing, {}});
    return icon;
}

// Shows the icon of a condition as long as it isn't met yet (isOpen). When it is met, the icon shrinks to nothing, and the other icons of
// the row move together.
void ConditionRow::Show(size_t index, bool isOpen, float duration) {
    auto& shown = _signs.at(index);
    if (shown.isOpen == isOpen)
        return;
    bool isFirstCall = !shown.isOpen.has_value();
    shown.isOpen = isOpen;

    auto& icon = shown.layoutElement->Object();
    float width = isOpen ? shown.width : 0;
    Tween::KillAll(*shown.layoutElement);
    Tween::KillAll(icon);
    if (!isFirstCall && duration > 0) {
        TweenExtensions::DOPreferredWidth(shown.layoutElement, width, duration);
        Tween::Scale(icon, isOpen ? 1 : 0, duration);
    } else {
        shown.layoutElement->preferredWidth = width;
        icon.SetLocalScale(isOpen ? 1 : 0);
        // Show the change in this frame already. `layout` is the row that contains this one, and needs as much room as the icons.
        layout->ArrangeNow();
        Object().Get<RowLayout>()->ArrangeNow();
    }
}
