#include "View/Common/CanvasUtil.h"

#include "Engine/Scene/SceneObject.h"

Ref<Canvas> CanvasUtil::AddCanvas(SceneObject& object, int sortingOrder) {
    auto canvas = object.GetOrAdd<Canvas>();
    canvas->overrideSorting = true;
    canvas->sortingOrder = sortingOrder;
    return canvas;
}

std::pair<Ref<Canvas>, Ref<Raycaster>> CanvasUtil::AddCanvasAndRaycaster(SceneObject& object, int sortingOrder) {
    auto canvas = AddCanvas(object, sortingOrder);
    return {canvas, object.GetOrAdd<Raycaster>()};
}

void CanvasUtil::RemoveCanvasAndRaycaster(Ref<Canvas> canvas, Ref<Raycaster> raycaster) {
    if (raycaster)
        raycaster->Remove();
    if (canvas)
        canvas->Remove();
}
