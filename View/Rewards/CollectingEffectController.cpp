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

Routine CollectingEffectController::PopItems(HeldAmount held, Vector3 from) {
    int64_t itemCount = std::min<int64_t>(held.Amount(), std::max(1, maxItemsToCreate));
    int64_t amountPerItem = held.Amount() / itemCount;
    for (int64_t i = 0; i < itemCount && itemDisplayer; ++i) {
        auto item = SceneObject::FromTemplate(itemTemplate, popHolder)->Get<CollectingAnimation>();
        item->Object().SetPosition(from);

        bool isLast = i == itemCount - 1;
        item->Fly({.held = held.SplitOff(isLast ? held.Amount() : amountPerItem),
                   .target = scaleObjectOnEnd ? scaleObjectOnEnd : Ref<SceneObject>(itemDisplayer->Object()),
                   .expansionMode = expansionMode,
                   .playAudio = playEverySound || i % 4 == 0});
        co_await Seconds(emissionRate);
    }
}
