/*
 * Builds the view of an effect from the template that a registered function chooses, or else from
 * the one named after the effect's type.
 */
#include "View/Level/Effects/EffectViewFactory.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/KindTable.h"
#include "Utility/Log.h"

// Through constinit, the table is ready before static initializers in other files call Choose().
static constinit KindTable<CardEffectType, EffectViewFactory::TemplateChoice> choices;

bool EffectViewFactory::Choose(CardEffectType type, TemplateChoice choice) { return choices.Add(type, choice); }

Ref<BaseCardEffectView> EffectViewFactory::Create(const BaseCardEffect& effect, Ref<SceneObject> parent) {
    auto name = Compose(NameOf(effect.EffectType()), "CardEffectView");
    auto* choice = choices.Find(effect.EffectType());
    auto object = SceneObject::FromTemplate(choice ? (*choice)(effect) : "UI/Level/CardEffects/" + name, parent);
    object->SetName(name);
    return object->Get<BaseCardEffectView>();
}
