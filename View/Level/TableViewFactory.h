#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Makes the view of anything that can lie on a table, from the template that is called after its type. Throws when there is
// none.
class TableViewFactory {
public:
    static Ref<TableViewRenderer> Create(Ref<LevelViewController> level, TableElement& element, Ref<SceneObject> parent);
    static Ref<CardViewRenderer> CreateCard(Ref<LevelViewController> level, Card& card, Ref<SceneObject> parent);
    // A card that belongs to nobody: it shows what something will bring. Nobody knows its rank yet.
    static Ref<CardViewRenderer> CreatePreview(Ref<LevelViewController> level, const CardSettingsInfo& settings, Ref<SceneObject> parent);
};
