#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Creates the view of an effect from the template that is named after its type. If a type has several templates, its view registers a
// function that chooses one, in its .cpp:
//
//     static const bool isChosen = EffectViewFactory::Choose(CardEffectType::Generator, &ChooseTemplate);
class EffectViewFactory {
public:
    static Ref<BaseCardEffectView> Create(const BaseCardEffect& effect, Ref<SceneObject> parent);

    using TemplateChoice = std::string (*)(const BaseCardEffect& effect);
    static bool Choose(CardEffectType type, TemplateChoice choice);
};
