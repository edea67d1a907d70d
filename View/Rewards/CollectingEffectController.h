#pragma once

#include "View/Rewards/CollectingAnimation.h"

// Lets coins, stars or points fly into their counter. Not more than maxItemsToCreate fly, and together they carry the whole amount:
//
//     coinEffectController->CollectItem(45);  // twenty coins: nineteen bring 2, the last one 7
//
// Put it on the object of the counter, with a template for the flying items. See Coins in the template UI/Common/ApplicationHeader.
class CollectingEffectController : public Component {
public:
    ExpansionMode expansionMode = ExpansionMode::UPWARD;
    float emissionRate = 0.2f;          // seconds from one to the next
    Ref<ItemDisplayer> itemDisplayer;   // the counter
    TemplateRef itemTemplate;           // has a CollectingAnimation
    Ref<SceneObject> popHolder;         // parent and starting point of the flying items
    Ref<SceneObject> scaleObjectOnEnd;  // where things land, and what pulses then; if empty, the counter
    int maxItemsToCreate = 20;
    bool playEverySound = false;  // otherwise only every fourth one

    void CollectItem(int32_t quantity);
    void CollectItemAtPosition(int32_t quantity, Vector3 position);  // starts at this position
    void LandAll();  // adds everything that still flies to the counter at once

private:
    void Collect(int32_t quantity, Vector3 from);
    // If it is interrupted, for example because the screen closes, the counter gets the rest at once.
    Routine PopItems(int32_t quantity, Vector3 from);
};
