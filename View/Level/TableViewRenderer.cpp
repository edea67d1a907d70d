#include "View/Level/TableViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(TableViewRenderer, Component)

void TableViewRenderer::ResetToOriginalTransform() {
    auto& settings = GetData()->GetSettings();
    Object().SetLocalPosition(settings.position);
    Object().SetRotation(Quaternion::Of(settings.rotation));
}

std::optional<Rect> TableViewRenderer::VisibleRect() const {
    auto centre = GetData()->GetPosition().Flat();
    auto halfSize = GetData()->GetSettings().Size * 0.5f;
    return Rect{centre - halfSize, centre + halfSize};
}

Rect TableViewRenderer::Around(const Rect& one, const Rect& other) {
    return {{std::min(one.min.x, other.min.x), std::min(one.min.y, other.min.y)},
            {std::max(one.max.x, other.max.x), std::max(one.max.y, other.max.y)}};
}

void TableViewRenderer::MoveToOriginalSiblingIndex() {
    if (GetData()->CardIndex >= 0)
        Object().SetSiblingIndex(GetData()->CardIndex);
}
