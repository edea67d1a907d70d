#include "View/Common/UIOverlap.h"

#include "Engine/Layout/PanelRectExtensions.h"

bool UIOverlap::IsPositionInsideRect(const SceneObject& object, Vector3 position) {
    return object.Rect().Contains(object.ToLocal(position).Flat());
}

bool UIOverlap::Overlaps(const SceneObject& a, const SceneObject& b) {
    auto first = a.WorldRect();
    auto second = b.WorldRect();
    return second.max.x > first.min.x && second.min.x < first.max.x && second.max.y > first.min.y && second.min.y < first.max.y;
}

bool UIOverlap::Contains(const SceneObject& outer, const SceneObject& inner) {
    return Contains(PanelRectExtensions::GetWorldRect(outer), PanelRectExtensions::GetWorldRect(inner));
}
bool UIOverlap::Contains(const Rect& outer, const Rect& inner) {
    return ContainsInclusive(outer, inner.min) && ContainsInclusive(outer, inner.max);
}
bool UIOverlap::ContainsInclusive(const Rect& rect, Vector2 point) {
    return point.x >= rect.min.x && point.x <= rect.max.x && point.y >= rect.min.y && point.y <= rect.max.y;
}
