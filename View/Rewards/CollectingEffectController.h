#pragma once

#include "View/Rewards/CollectingAnimation.h"

// Makes coins, stars or points fly into their counter, a few that carry it all:
//
//     coinEffectController->CollectItem(45);  // twenty coins: nineteen bring 2, the last one 7
//
// Stands beside the counter, with a template for the things that fly; Coins in UI/Common/ApplicationHeader show how.
class CollectingEffectController : public Component {
public:
    ExpansionMode expansionMode = ExpansionMode::UPWARD;
    float emissionRate = 0.2f;          // seconds from one to the next
    Ref<ItemDisplayer> itemDisplayer;   // the counter
    TemplateRef itemTemplate;           // carries a CollectingAnimation
    Ref<SceneObject> popHolder;         // what flies lies below it, and starts from it
    Ref<SceneObject> scaleObjectOnEnd;  // what they land on, and what pulses; none: the counter
    int maxItemsToCreate = 20;
    bool playEverySound = false;  // otherwise every fourth is heard

    void CollectItem(int32_t quantity);
    void CollectItemAtPosition(int32_t quantity, Vector3 position);  // from there
    void LandAll();  // the counter has at once what still flies

private:
    void Collect(int32_t quantity, Vector3 from);
    // Cut off, by a screen that closes say, it gives the counter at once what hasn't set out.
    Routine PopItems(int32_t quantity, Vector3 from);
};
