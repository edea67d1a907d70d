#include "View/Level/Effects/EffectViewFactory.h"

#include "Utility/Log.h"

Ref<BaseCardEffectView> EffectViewFactory::Create(const BaseCardEffect& effect, Ref<SceneObject> parent) {
    return SceneObject::FromTemplate(Compose("UI/Level/CardEffects/", NameOf(effect.EffectType()), "CardEffectView"), parent)
        ->Get<BaseCardEffectView>();
}
