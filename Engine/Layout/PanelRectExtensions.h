#pragma once

#include "Engine/Layout/Align.h"
#include "Engine/Scene/SceneObject.h"

// The points of an object's rectangle on which others stand: arrows, bubbles, ropes.
ENUM(AnchorPosition, int32_t, TopLeft, TopCenter, TopRight, BottomLeft, BottomCenter, BottomRight, LeftCenter, RightCenter, Center)

class TutorialUtil {
public:
    // In the world, also for a turned rectangle.
    static Vector3 GetAnchorPosition(const SceneObject& source, AnchorPosition anchorPosition);
};

class PanelRectExtensions {
public:
    static Rect GetWorldRect(const SceneObject& panel);  // to two decimals; doesn't follow a turn
    static Vector3 GetTopPosition(const SceneObject& panel) { return TutorialUtil::GetAnchorPosition(panel, AnchorPosition::TopCenter); }
    static Vector3 GetBottomPosition(const SceneObject& panel) {
        return TutorialUtil::GetAnchorPosition(panel, AnchorPosition::BottomCenter);
    }
    // From 0, 0 in the lower left corner to 1, 1; what lies outside is taken to the edge.
    static Vector3 GetWorldPositionOnRect(const SceneObject& panel, Vector2 normalizedAnchor);
    // Hangs the panel on one point of its parent.
    static void ApplyAnchorPreset(SceneObject& panel, Align anchor);
};
