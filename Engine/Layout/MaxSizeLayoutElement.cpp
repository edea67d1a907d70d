#include "Engine/Layout/MaxSizeLayoutElement.h"

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(MaxSizeLayoutElement, Component, maxWidth, maxHeight)

// Sets the preferred size to the maximum once the object is larger. It stays there, because from then on, the size of the object no longer
// shows how large its content is.
void MaxSizeLayoutElement::OnLateUpdate() {
    auto element = Object().Find<LayoutElement>();
    if (!element)
        return;
    Vector2 size = Object().SizeDelta();
    if (maxWidth != 0 && size.x > maxWidth)
        element->preferredWidth = maxWidth;
    if (maxHeight != 0 && size.y > maxHeight)
        element->preferredHeight = maxHeight;
}
