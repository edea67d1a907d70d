#include "View/Level/Effects/EffectViewFactory.h"

#include "Utility/Log.h"

Ref<BaseCardEffectView> EffectViewFactory::Create(const BaseCardEffect& effect, Ref<SceneObject> parent) {
    auto name = Compose(NameOf(effect.EffectType()), "CardEffectView");
    auto object = SceneObject::FromTemplate("UI/Level/CardEffects/" + name, parent);
    object->SetName(name);
    return object->Get<BaseCardEffectView>();
}
