#include "View/Rewards/CollectingEffectController.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(CollectingEffectController, Component, expansionMode, emissionRate, itemDisplayer, itemTemplate, popHolder, scaleObjectOnEnd,
          maxItemsToCreate, playEverySound)

void CollectingEffectController::CollectItem(HeldAmount held) { CollectItemAtPosition(std::move(held), popHolder->Position()); }

void CollectingEffectController::CollectItemAtPosition(HeldAmount held, Vector3 position) {
    bool canFly = held.Amount() > 0 && Object().IsActive() && IsEnabledSelf();
    if (canFly)  // otherwise the counter shows the amount at once, because `held` is destroyed
        StartRoutine(PopItems(std::move(held), position));
}

void CollectingEffectController::FinishAllFlights() {
    StopRoutines();
    for (auto& item : popHolder->FindAllInSubtree<CollectingAnimation>())
        item->Object().Destroy();
}

// Lets coins, stars or points fly to their counter, one after the other. Each item brings an equal part of the amount, which must be above
// 0; the last one also brings the remainder.
Routine CollectingEffectController::PopItems(HeldAmount remaining, Vector3 start) {
    int64_t itemCount = std::min<int64_t>(remaining.Amount(), std::max(1, maxItemsToCreate));
    int64_t amountPerItem = remaining.Amount() / itemCount;
    for (int64_t i = 0; i < itemCount && itemDisplayer; ++i) {
        auto item = SceneObject::FromTemplate(itemTemplate, popHolder)->Get<CollectingAnimation>();
        item->Object().SetPosition(start);

        bool isLast = i == itemCount - 1;
        bool isEveryFourthItem = i % 4 == 0;  // the sounds of all items would be too much
        auto counter = Ref<SceneObject>(itemDisplayer->Object());
        auto target = scaleObjectOnEnd ? scaleObjectOnEnd : counter;
        item->Fly({.held = remaining.SplitOff(isLast ? remaining.Amount() : amountPerItem),
                   .target = target,
                   .expansionMode = expansionMode,
                   .playAudio = playEverySound || isEveryFourthItem});
        co_await Seconds(emissionRate);  // the pause between two items
    }
}
