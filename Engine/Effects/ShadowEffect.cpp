#include "Engine/Effects/ShadowEffect.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ShadowEffect, ImageEffect, effectColour, effectDistance)

void ShadowEffect::DrawBehind(DrawList& list, Graphic& graphic, float alpha) const {
    auto place = Graphic::PlaceOf(graphic.Object());
    DrawSilhouette(list, graphic, effectColour, alpha * effectFactor, place(effectDistance) - place.origin);
}
