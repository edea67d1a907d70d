#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Makes the view of an effect from its template, "UI/Level/CardEffects/" and its type. Where one template isn't enough for a
// type, its view says which one in its .cpp:
//
//     static const bool isChosen = EffectViewFactory::Choose(CardEffectType::Generator, &ChooseTemplate);
class EffectViewFactory {
public:
    static Ref<BaseCardEffectView> Create(const BaseCardEffect& effect, Ref<SceneObject> parent);

    using TemplateChoice = std::string (*)(const BaseCardEffect& effect);
    static bool Choose(CardEffectType type, TemplateChoice choice);
};
