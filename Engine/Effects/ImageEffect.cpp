#include "Engine/Effects/ImageEffect.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ImageEffect, Component, effectFactor, withChildren)

namespace {
// Effects with withChildren on the object that is being drawn and on the objects above it.
std::vector<const ImageEffect*> inheritedEffects;

// Returns the component if it is an effect that is visible now and has this value of withChildren. Otherwise returns null.
const ImageEffect* FindEffect(Component& component, bool withChildren) {
    const ImageEffect* effect = component.AsEffect();
    bool isFound = effect && effect->withChildren == withChildren && effect->IsEnabled() && effect->IsVisible();
    return isFound ? effect : nullptr;
}
}  // namespace

size_t ImageEffect::PushInheritedEffects(const SceneObject& object) {
    size_t previousCount = inheritedEffects.size();
    for (auto* component : object.Components())
        if (auto* effect = FindEffect(*component, /*withChildren=*/true))
            inheritedEffects.push_back(effect);
    return previousCount;
}

void ImageEffect::PopInheritedEffects(size_t previousCount) { inheritedEffects.resize(previousCount); }

// Draws a picture or text with the effects of its own object, and with those of the objects above it that also change their children.
void ImageEffect::Draw(DrawList& list, Graphic& graphic, float alpha) {
    // inheritedEffects also contains those effects of the own object that change its children. So only add the others.
    List<const ImageEffect*, 8> effects(inheritedEffects.begin(), inheritedEffects.end());
    for (auto* component : graphic.Object().Components())
        if (auto* effect = FindEffect(*component, /*withChildren=*/false))
            effects.push_back(effect);
    if (effects.empty()) {
        graphic.OnDraw(list, alpha);
        return;
    }

    QuadEffect combinedEffect;
    for (auto* effect : effects) {
        effect->DrawBehind(list, graphic, alpha);
        effect->Change(combinedEffect);
    }

    // Some effects only draw something behind the picture, such as a shadow. Then it doesn't need the slower shader for effects.
    bool changesPixels = combinedEffect != QuadEffect();
    if (changesPixels)
        list.SetEffect(&combinedEffect);
    graphic.OnDraw(list, alpha);
    list.SetEffect(nullptr);
}

// Draws only the shape of a picture or text, in one colour and moved a little: for shadows and outlines.
void ImageEffect::DrawSilhouette(DrawList& list, Graphic& graphic, const Colour& colour, float alpha, Vector2 shift) {
    QuadEffect singleColour;
    singleColour.SetSingleColour(colour);
    list.SetEffect(&singleColour);
    list.SetShift(shift);
    graphic.OnDraw(list, alpha * colour.a);

    list.SetShift({});
    list.SetEffect(nullptr);
}

void ImageEffect::SetArea(QuadEffect& effect) const { effect.SetArea(Graphic::PlaceOf(Object()), Object().Rect()); }
