#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudHiddenEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudSettings.h"

CARD_EFFECT(SemaphoreCloudHiddenEffect, SemaphoreCloudHiddenEffect)

// Returns a fault for the designer of the level, or an empty text. A card with this effect must be in the list of a cloud, which hides the
// card.
std::string SemaphoreCloudHiddenEffect::Validate(const CardEffectSettings&, const LevelSettingsInput& level,
                                                 const CardSettingsInfo& owner) {
    for (auto& element : level.Board.allTableObjects) {
        if (element->ElementType != TableElementType::SemaphoreCloud)
            continue;
        if (static_cast<const SemaphoreCloudSettings&>(*element).BlockingElements.Contains(owner.Id))
            return {};
    }
    return "A card is hidden by a semaphore cloud that does not exist!";
}
