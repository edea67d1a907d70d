#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Makes the view of anything that can lie on a table. A card's template is "Cards/" and its type.
class TableViewFactory {
public:
    // None, with a note in the log, when an element has no view.
    static Ref<TableViewRenderer> Create(LevelViewController& level, TableElement& element, Ref<SceneObject> parent);
    static Ref<CardViewRenderer> CreateCard(Card& card, Ref<SceneObject> parent);
};
