#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Makes the view of an effect from its template, "UI/Level/CardEffects/" and its type.
class EffectViewFactory {
public:
    static Ref<BaseCardEffectView> Create(const BaseCardEffect& effect, Ref<SceneObject> parent);
};
