#pragma once

#include "Engine/Scene/Graphic.h"

class DrawList;

// Draws all objects in the order of the tree and the canvases. Tests touches in the opposite order, so that they hit the topmost object.
class DrawOrder {
public:
    static void Draw(DrawList& list);
    static void DrawBesideGame(DrawList& list);
    static void DrawOnly(SceneObject& object, DrawList& list);
    // Returns the topmost graphic at this place that takes touches.
    static Ref<Graphic> FindGraphicAt(Vector2 worldPoint);
    // Returns false if a CanvasGroup on the object or above it isn't interactable.
    static bool IsInteractable(const SceneObject& object);
    // Returns whether an object is drawn, even if others cover it. Returns false
    // if it is outside the screen, transparent or scaled to 0.
    static bool IsVisible(const SceneObject& object);
};
