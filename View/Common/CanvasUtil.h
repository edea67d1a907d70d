#pragma once

#include "Engine/Scene/Canvas.h"

#include <utility>

// Gives an object its own place in the drawing order, for example above an overlay.
class CanvasUtil {
public:
    static std::pair<Ref<Canvas>, Ref<Raycaster>> AddCanvasAndRaycaster(SceneObject& object,
                                                                        int sortingOrder);  // the object also takes touches there
    static Ref<Canvas> AddCanvas(SceneObject& object, int sortingOrder);
    static void RemoveCanvasAndRaycaster(Ref<Canvas> canvas, Ref<Raycaster> raycaster);
};
