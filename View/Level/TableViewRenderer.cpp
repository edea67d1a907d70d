#include "View/Level/TableViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(TableViewRenderer, Component)

void TableViewRenderer::ResetToOriginalTransform() {
    auto& settings = GetData()->GetSettings();
    Object().SetLocalPosition(settings.position);
    Object().SetRotation(Quaternion::Of(settings.rotation));
}

void TableViewRenderer::MoveToOriginalSiblingIndex() {
    if (GetData()->CardIndex >= 0)
        Object().SetSiblingIndex(GetData()->CardIndex);
}
