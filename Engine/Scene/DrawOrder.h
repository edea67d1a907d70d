#pragma once

#include "Engine/Scene/Graphic.h"

class DrawList;

// The order of drawing, which is also that of touching: from the last to the first.
class DrawOrder {
public:
    static void Draw(DrawList& list);
    static void DrawWhatRunsOn(DrawList& list);
    static void DrawOnly(SceneObject& object, DrawList& list);
    // The topmost thing under a finger.
    static Ref<Graphic> FindAt(Vector2 worldPoint);
    // Whether no group above has switched it off.
    static bool IsInteractable(const SceneObject& object);
    // Whether it is drawn at all, though perhaps below others: not when it has slid off the screen, faded or shrunk to nothing.
    static bool IsInSight(const SceneObject& object);
};
