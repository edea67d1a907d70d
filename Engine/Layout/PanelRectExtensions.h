#pragma once

#include "Engine/Layout/Align.h"
#include "Engine/Scene/SceneObject.h"

// Points of an object's rectangle where something can be attached, such as an arrow or a speech bubble.
ENUM(AnchorPosition, int32_t, TopLeft, TopCenter, TopRight, BottomLeft, BottomCenter, BottomRight, LeftCenter, RightCenter, Center)

class TutorialUtil {
public:
    // Returns the point in world coordinates, also for a rotated rectangle.
    static Vector3 GetAnchorPosition(const SceneObject& source, AnchorPosition anchorPosition);
};

class PanelRectExtensions {
public:
    static Rect GetWorldRect(const SceneObject& panel);  // rounded to two decimal places; ignores rotation
    static Vector3 GetTopPosition(const SceneObject& panel) { return TutorialUtil::GetAnchorPosition(panel, AnchorPosition::TopCenter); }
    static Vector3 GetBottomPosition(const SceneObject& panel) {
        return TutorialUtil::GetAnchorPosition(panel, AnchorPosition::BottomCenter);
    }
    // `normalizedAnchor` is 0, 0 at the lower left corner and 1, 1 at the upper right one. Points outside are moved to the edge.
    static Vector3 GetWorldPositionOnRect(const SceneObject& panel, Vector2 normalizedAnchor);
    // Anchors the panel to one point of its parent.
    static void ApplyAnchorPreset(SceneObject& panel, Align anchor);
};
