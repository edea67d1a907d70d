#pragma once

#include "View/Level/CollectingViewRenderer.h"

class DeliveryAction;

// Shows how an item flies from a card to the element that collects it. The constructor takes the item off its card, and Arrive() puts it
// into the element. Between them, the caller animates the flight.
struct DeliveryFlight {
    DeliveryFlight(DeliveryAction& move, LevelViewController& level);

    Ref<SceneObject> Item;  // the flying item; empty if there is nothing to show
    Ref<CollectingViewRenderer> Target;

    Routine Arrive();

private:
    DeliveryAction& _move;
    LevelViewController& _level;
};
