#include "View/Rewards/CollectingEffectController.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(CollectingEffectController, Component, expansionMode, emissionRate, itemDisplayer, itemTemplate, popHolder, scaleObjectOnEnd,
          maxItemsToCreate, playEverySound)

void CollectingEffectController::CollectItem(int32_t quantity) { Collect(quantity, popHolder->Position()); }

void CollectingEffectController::CollectItemAtPosition(int32_t quantity, Vector3 position) { Collect(quantity, position); }

void CollectingEffectController::LandAll() {
    StopRoutines();
    for (auto& item : popHolder->FindAllInSubtree<CollectingAnimation>())
        item->Object().Destroy();
}

void CollectingEffectController::Collect(int32_t quantity, Vector3 from) {
    if (quantity <= 0)
        return;
    itemDisplayer->StartFlight(quantity);
    if (Object().IsActive() && IsEnabledSelf())
        StartRoutine(PopItems(quantity, from));
    else
        itemDisplayer->Arrive(quantity);
}

Routine CollectingEffectController::PopItems(int32_t quantity, Vector3 from) {
    int32_t left = quantity;
    Finally rest([this, &left] {
        if (left > 0 && itemDisplayer)
            itemDisplayer->Arrive(left);
    });
    int32_t most = std::max(1, maxItemsToCreate);
    int32_t items = std::min(quantity, most);
    int32_t unit = quantity / items;
    for (int32_t i = 0; i < items && itemDisplayer; ++i) {
        int32_t amount = i == items - 1 ? left : unit;
        auto item = SceneObject::FromTemplate(itemTemplate, popHolder)->Get<CollectingAnimation>();
        item->Object().SetPosition(from);
        left -= amount;
        item->Fly({.counter = itemDisplayer,
                   .target = scaleObjectOnEnd ? scaleObjectOnEnd : Ref<SceneObject>(itemDisplayer->Object()),
                   .quantity = amount,
                   .expansionMode = expansionMode,
                   .playAudio = playEverySound || i % 4 == 0});
        co_await Seconds(emissionRate);
    }
}
