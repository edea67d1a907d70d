#include "Engine/Layout/SafeAreaRect.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(SafeAreaRect, Component, fixTop, fixBottom, bottomMultiplier)

// Stretches the object over the safe area of the screen. Without fixTop, the upper right corner stays where its anchor
// is, and without fixBottom the lower left one.
void SafeAreaRect::OnLayout() {
    auto safe = World::Get().SafeArea();
    Vector2 screen = World::Get().ScreenSize();
    Vector2 min = Object().AnchorMin(), max = Object().AnchorMax();
    if (fixBottom)  // bottomMultiplier also applies to the left edge, where a phone that is held upright has no notch
        min = {safe.min.x / screen.x * bottomMultiplier, safe.min.y / screen.y * bottomMultiplier};
    if (fixTop)
        max = {safe.max.x / screen.x, safe.max.y / screen.y};
    Object().SetAnchors(min, max);

    // No distance from the anchors.
    Object().SetSizeDelta({});
    Object().SetAnchoredPosition({});
}
