#include "Engine/Effects/ImageEffect.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ImageEffect, Component, effectFactor, withChildren)

namespace {
// Effects with withChildren on the object that is being drawn and on the objects above it.
std::vector<const ImageEffect*> spreading;
}  // namespace

size_t ImageEffect::Enter(const SceneObject& object) {
    size_t before = spreading.size();
    for (auto* component : object.Components())
        if (auto* effect = component->AsEffect(); effect && effect->withChildren && effect->IsEnabled() && effect->IsVisible())
            spreading.push_back(effect);
    return before;
}

void ImageEffect::Leave(size_t before) { spreading.resize(before); }

void ImageEffect::Draw(DrawList& list, Graphic& graphic, float alpha) {
    List<const ImageEffect*, 8> effects(spreading.begin(), spreading.end());
    for (auto* component : graphic.Object().Components())
        if (auto* effect = component->AsEffect(); effect && !effect->withChildren && effect->IsEnabled() && effect->IsVisible())
            effects.push_back(effect);
    if (effects.empty())
        return graphic.OnDraw(list, alpha);

    QuadEffect change;
    for (auto* effect : effects) {
        effect->DrawBehind(list, graphic, alpha);
        effect->Change(change);
    }
    if (change != QuadEffect())
        list.SetEffect(&change);
    graphic.OnDraw(list, alpha);
    list.SetEffect(nullptr);
}

void ImageEffect::DrawSilhouette(DrawList& list, Graphic& graphic, const Colour& colour, float alpha, Vector2 shift) {
    QuadEffect fill;
    fill.Fill(colour);
    list.SetEffect(&fill);
    list.SetShift(shift);
    graphic.OnDraw(list, alpha * colour.a);
    list.SetShift({});
    list.SetEffect(nullptr);
}

void ImageEffect::SetArea(QuadEffect& effect) const { effect.SetArea(Graphic::PlaceOf(Object()), Object().Rect()); }
