#pragma once

#include "Engine/Scene/Canvas.h"

#include <utility>

// Lifts things out of the order of drawing, above an overlay say.
class CanvasUtil {
public:
    static std::pair<Ref<Canvas>, Ref<Raycaster>> AddCanvasAndRaycaster(SceneObject& object,
                                                                        int sortingOrder);  // can be touched there, too
    static Ref<Canvas> AddCanvas(SceneObject& object, int sortingOrder);
    static void RemoveCanvasAndRaycaster(Ref<Canvas> canvas, Ref<Raycaster> raycaster);
};
