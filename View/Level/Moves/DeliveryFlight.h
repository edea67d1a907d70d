#pragma once

#include "View/Level/CollectingViewRenderer.h"

class DeliveryAction;

// Something leaves its card for the element that collects it: where that begins and ends. What it does on its way is its own.
struct DeliveryFlight {
    DeliveryFlight(DeliveryAction& move, LevelViewController& level);

    Ref<SceneObject> Thing;  // none when there is nothing to see
    Ref<CollectingViewRenderer> Target;

    Routine Arrive();

private:
    DeliveryAction& _move;
    LevelViewController& _level;
};
