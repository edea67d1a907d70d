#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Creates the views of table elements, each from the template that is named after the element's type. Throws if there is no such template.
class TableViewFactory {
public:
    static Ref<TableViewRenderer> Create(Ref<LevelViewController> level, TableElement& element, Ref<SceneObject> parent);
    static Ref<CardViewRenderer> CreateCard(Ref<LevelViewController> level, Card& card, Ref<SceneObject> parent);
    // Creates the view of a card that isn't part of the level, to show which card an element will release. The card has no rank.
    static Ref<CardViewRenderer> CreatePreview(Ref<LevelViewController> level, const CardSettingsInfo& settings, Ref<SceneObject> parent);
};
