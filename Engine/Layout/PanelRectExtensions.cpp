#include "Engine/Layout/PanelRectExtensions.h"

#include "Utility/MathUtil.h"

#include <algorithm>

Vector3 TutorialUtil::GetAnchorPosition(const SceneObject& source, AnchorPosition anchorPosition) {
    constexpr Vector2 Points[] = {{0, 1}, {0.5f, 1}, {1, 1}, {0, 0}, {0.5f, 0}, {1, 0}, {0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}};
    auto index = static_cast<size_t>(anchorPosition);
    return PanelRectExtensions::GetWorldPositionOnRect(source, index < std::size(Points) ? Points[index] : Vector2());
}

Vector3 PanelRectExtensions::GetWorldPositionOnRect(const SceneObject& panel, Vector2 normalizedAnchor) {
    auto rect = panel.Rect();
    Vector2 part{std::clamp(normalizedAnchor.x, 0.0f, 1.0f), std::clamp(normalizedAnchor.y, 0.0f, 1.0f)};
    return panel.ToWorld(rect.min + rect.Size() * part);
}

Rect PanelRectExtensions::GetWorldRect(const SceneObject& panel) {
    auto corner = TutorialUtil::GetAnchorPosition(panel, AnchorPosition::BottomLeft);
    auto size = panel.Rect().Size() * panel.WorldScale().Flat();
    Vector2 min{MathUtil::ToRound(corner.x), MathUtil::ToRound(corner.y)};
    return {min, min + Vector2{MathUtil::ToRound(size.x), MathUtil::ToRound(size.y)}};
}

void PanelRectExtensions::ApplyAnchorPreset(SceneObject& panel, Align anchor) {
    int index = static_cast<int>(anchor);
    if (index > 8)
        return;
    Vector2 point{static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
    panel.SetAnchors(point, point);
}
