#pragma once

#include "View/Rewards/CollectingAnimation.h"

// Lets coins, stars or points fly into their counter. At most maxItemsToCreate pictures fly, and together they bring the whole amount:
//
//     coinEffectController->CollectItem(45);  // twenty coins: nineteen bring 2, the last one 7
//
// Put it on the object of the counter, with a template for the flying items. See Coins in the template UI/Common/ApplicationHeader.
class CollectingEffectController : public Component {
public:
    ExpansionMode expansionMode = ExpansionMode::UPWARD;
    float emissionRate = 0.2f;          // seconds between two flying items
    Ref<ItemDisplayer> itemDisplayer;   // the counter
    TemplateRef itemTemplate;           // has a CollectingAnimation
    Ref<SceneObject> popHolder;         // parent and starting point of the flying items
    Ref<SceneObject> scaleObjectOnEnd;  // the items land on this object, which then pulses; if empty, the counter
    int maxItemsToCreate = 20;
    bool playEverySound = false;  // if false, only every fourth item makes a sound

    void CollectItem(int64_t quantity) { CollectItem(itemDisplayer->HoldBack(quantity)); }  // the counter's number includes it already
    void CollectItem(HeldAmount held);
    void CollectItemAtPosition(HeldAmount held, Vector3 position);  // starts at this position
    void FinishAllFlights();  // ends all flights now; the counter shows their amounts

private:
    // If this routine is interrupted, for example because the screen closes, the counter shows the rest at once.
    Routine PopItems(HeldAmount remaining, Vector3 start);
};
