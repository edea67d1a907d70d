#include "Engine/Layout/SafeAreaRect.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(SafeAreaRect, Component, fixTop, fixBottom, bottomMultiplier)

void SafeAreaRect::OnLayout() {
    auto safe = World::Get().SafeArea();
    Vector2 screen = World::Get().ScreenSize();
    Vector2 min = Object().AnchorMin(), max = Object().AnchorMax();
    if (fixBottom)
        min = {safe.min.x / screen.x * bottomMultiplier, safe.min.y / screen.y * bottomMultiplier};
    if (fixTop)
        max = {safe.max.x / screen.x, safe.max.y / screen.y};
    Object().SetAnchors(min, max);

    if (Object().SizeDelta() != Vector2{} || Object().AnchoredPosition() != Vector2{}) {
        Object().SetSizeDelta({});
        Object().SetAnchoredPosition({});
    }
}
