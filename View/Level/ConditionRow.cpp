#include "View/Level/ConditionRow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(ConditionRow, Component, layout, sign, spacing)

Ref<SceneObject> ConditionRow::Add() {
    auto made = SceneObject::FromTemplate(sign, Object());
    auto place = made->Get<LayoutElement>();
    _signs.push_back({place, place->preferredWidth + spacing, {}});
    return made;
}

void ConditionRow::Show(size_t index, bool isOpen, float duration) {
    auto& shown = _signs.at(index);
    auto before = std::exchange(shown.isOpen, isOpen);
    if (before == isOpen)
        return;
    auto& object = shown.place->Object();
    float width = isOpen ? shown.width : 0;
    Tween::KillAll(*shown.place);
    Tween::KillAll(object);
    if (before && duration > 0) {
        TweenExtensions::DOPreferredWidth(shown.place, width, duration);
        Tween::Scale(object, isOpen ? 1 : 0, duration);
    } else {
        shown.place->preferredWidth = width;
        object.SetLocalScale(isOpen ? 1 : 0);
        layout->ArrangeNow();
        Object().Get<RowLayout>()->ArrangeNow();
    }
}
