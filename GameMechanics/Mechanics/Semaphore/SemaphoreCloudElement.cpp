#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreElementSettings.h"
#include "GameMechanics/TableElements/TableElementFactory.h"

#include <algorithm>

TABLE_ELEMENT(SemaphoreCloud, SemaphoreCloudElement, SemaphoreCloudSettings)

void SemaphoreCloudElement::UpdateBlockedElementsEffects() {
    for (int32_t id : SettingsInfo.BlockingElements) {
        auto* card = Controller.TableController.FindCard(id);
        if (auto* effect = card ? card->GetEffect(CardEffectType::SemaphoreCloudHiddenEffect) : nullptr)
            InTable() ? effect->Reactivate() : effect->Deactivate();
    }
}

std::string SemaphoreCloudSettings::Validate(const LevelSettingsInput& level) const {
    if (auto message = TableElementSettings::Validate(level); !message.empty())
        return message;
    auto& objects = level.Board.allTableObjects;
    auto isThere = [&](auto condition) { return std::any_of(objects.begin(), objects.end(), condition); };
    for (int32_t id : BlockingElements)
        if (!isThere([&](auto& element) { return element->Id == id; }))
            return "Semaphore cloud hides a card that does not exist!";
    bool hasSemaphore = isThere([&](auto& element) {
        return element->ElementType == TableElementType::Semaphore && static_cast<const SemaphoreElementSettings&>(*element).CloudsId == Id;
    });
    return hasSemaphore ? "" : "Semaphore cloud does not have a semaphore!";
}

void SemaphoreCloudSettings::AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t) {
    BlockingElements.clear();
    auto cloud = GetRect();
    for (auto* card : cards)
        if (cloud.Intersects(card->GetRect())) {
            BlockingElements.push_back(card->Id);
            if (!card->ContainsEffect(CardEffectType::SemaphoreCloudHiddenEffect))
                card->EffectsList.push_back(CardEffectSettings::CreateDefaultSettings(CardEffectType::SemaphoreCloudHiddenEffect));
        }
}
