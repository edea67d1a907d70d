#include "View/Level/TableViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(TableViewRenderer, Component)

void TableViewRenderer::ResetToOriginalTransform() {
    auto& settings = GetData()->GetSettings();
    Object().SetLocalPosition(settings.position);
    Object().SetRotation(Quaternion::Of(settings.rotation));
}

std::optional<Rect> TableViewRenderer::SeenRect() const {
    auto centre = GetData()->GetPosition().Flat(), half = GetData()->GetSettings().Size * 0.5f;
    return Rect{centre - half, centre + half};
}

void TableViewRenderer::MoveToOriginalSiblingIndex() {
    if (GetData()->CardIndex >= 0)
        Object().SetSiblingIndex(GetData()->CardIndex);
}
