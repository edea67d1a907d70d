#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreElementSettings.h"
#include "GameMechanics/TableElements/TableElementFactory.h"

#include <algorithm>

TABLE_ELEMENT(SemaphoreCloud, SemaphoreCloudElement, SemaphoreCloudSettings)

// A cloud hides its cards (BlockingElements) as long as it is in the table. An effect on each card blocks it. Switches these effects on or
// off.
void SemaphoreCloudElement::UpdateBlockedElementsEffects() {
    for (int32_t id : SettingsInfo.BlockingElements) {
        auto* card = Controller.TableController.FindCard(id);
        auto* effect = card ? card->GetEffect(CardEffectType::SemaphoreCloudHiddenEffect) : nullptr;
        if (!effect)
            continue;
        if (InTable())
            effect->Reactivate();
        else
            effect->Deactivate();
    }
}

// Returns a fault for the designer of the level, or an empty text. All cards that the cloud hides must exist, and a semaphore must be able
// to remove the cloud.
std::string SemaphoreCloudSettings::Validate(const LevelSettingsInput& level) const {
    if (auto message = TableElementSettings::Validate(level); !message.empty())
        return message;

    auto& elements = level.Board.allTableObjects;
    for (int32_t id : BlockingElements) {
        bool isInLevel = std::any_of(elements.begin(), elements.end(), [&](auto& element) { return element->Id == id; });
        if (!isInLevel)
            return "Semaphore cloud hides a card that does not exist!";
    }
    for (auto& element : elements) {
        if (element->ElementType != TableElementType::Semaphore)
            continue;
        if (static_cast<const SemaphoreElementSettings&>(*element).CloudsId == Id)
            return {};
    }
    return "Semaphore cloud does not have a semaphore!";
}

// Finds the cards that the cloud hides: all that it touches, whether they lie below or above it. Despite its name, BlockingElements has the
// ids of these cards.
void SemaphoreCloudSettings::AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t /*cardsBelow*/) {
    BlockingElements.clear();
    auto cloud = GetRect();
    for (auto* card : cards) {
        if (!cloud.Intersects(card->GetRect()))
            continue;
        BlockingElements.push_back(card->Id);
        if (!card->ContainsEffect(CardEffectType::SemaphoreCloudHiddenEffect))
            card->EffectsList.push_back(CardEffectSettings::CreateDefaultSettings(CardEffectType::SemaphoreCloudHiddenEffect));
    }
}
