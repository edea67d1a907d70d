#pragma once

#include "View/Level/CollectingViewRenderer.h"

class DeliveryAction;

// For an item that flies from a card to the element that collects it. The constructor takes the item off its card, and Arrive() puts it
// into the element. The caller animates the flight between the two.
struct DeliveryFlight {
    DeliveryFlight(DeliveryAction& move, LevelViewController& level);

    Ref<SceneObject> Thing;  // empty if there is nothing to show
    Ref<CollectingViewRenderer> Target;

    Routine Arrive();

private:
    DeliveryAction& _move;
    LevelViewController& _level;
};
