#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Cards that come onto the table during play, out of something that deals them.
struct DealtCards {
    struct Start {
        Vector3 place;
        float scale = 1, angle = 0;
        bool hidesNext = false;  // a card is seen there only when its turn has come
    };

    // Makes their views and lets them jump to their places, one after the other.
    static void Jump(LevelViewController& level, BaseUserAction& move, const List<SpawnedCard>& cards, Start start, float interval,
                     float duration);
    // Back into what dealt them; they end where they are when that has gone.
    static void TakeBack(LevelViewController& level, const List<SpawnedCard>& cards, Ref<SceneObject> dealer, float scale);
};
