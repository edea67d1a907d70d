#include "Engine/Effects/OutlineEffect.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(OutlineEffect, ImageEffect, effectColour, width)

// Draws the shape of the picture eight times behind it, each time moved in another direction.
void OutlineEffect::DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {
    constexpr float d = 0.7071f;  // 1 / √2, so that the diagonals have length 1
    constexpr Vector2 Directions[] = {{1, 0}, {d, d}, {0, 1}, {-d, d}, {-1, 0}, {-d, -d}, {0, -1}, {d, -d}};
    auto place = Graphic::PlaceOf(graphic.Object());
    for (Vector2 direction : Directions) {
        Vector2 shift = place(direction * width) - place.origin;
        DrawSilhouette(list, graphic, effectColour, alpha * effectFactor, shift);
    }
}
