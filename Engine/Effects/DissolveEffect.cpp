#include "Engine/Effects/DissolveEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

#include <algorithm>

COMPONENT(DissolveEffect, ImageEffect, edgeColour, edgeWidth, grainSize)

Tween DissolveEffect::AnimateDissolve(float duration) {
    SetInitialValues();
    return Tween::Value(
        Ref<DissolveEffect>(*this), [](DissolveEffect& effect) { return effect.effectFactor; },
        [](DissolveEffect& effect, float value) { effect.effectFactor = value; }, 1.0f, duration);
}

// Tells the shader how far the picture has dissolved, how wide the coloured edge of the holes is, and how fine the grain.
void DissolveEffect::Change(QuadEffect& effect) const {
    SetArea(effect);
    effect.dissolve[0] = effectFactor;
    effect.dissolve[1] = std::max(edgeWidth, 0.001f);
    effect.dissolve[2] = 1 / std::max(grainSize, 0.05f);
    effect.edge[0] = edgeColour.r;
    effect.edge[1] = edgeColour.g;
    effect.edge[2] = edgeColour.b;
}
