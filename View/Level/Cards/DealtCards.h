#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Animates cards that are dealt onto the table during play, for example by a toaster.
struct DealtCards {
    struct Start {
        Vector3 position;
        float scale = 1, angle = 0;
        bool hidesWaitingCards = false;  // each card stays invisible until it starts
    };

    // Creates the views of the cards and lets them jump to their places, one after the other.
    static void Jump(LevelViewController& level, BaseUserAction& move, const List<SpawnedCard>& cards, Start start, float interval,
                     float duration);
    // Lets the cards fly back to the dealer and destroys their views. If the dealer is destroyed meanwhile, the cards disappear where they
    // are.
    static void ShowUndo(LevelViewController& level, const List<SpawnedCard>& cards, Ref<SceneObject> dealer, float scale);
};
