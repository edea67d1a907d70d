#include "GameMechanics/DeadEndCheck.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/SolitaireEngine.h"

// Returns true if a cloud hides the card, and no booster or power-up can take the card out of the cloud: they only take jokers
// and wildcards. The cloud only disappears when other cards are played. Lids, blinds and belts hide cards, too, but they
// uncover them by themselves.
static bool IsOutOfReach(const Card& card) {
    return card.HasActiveEffect(CardEffectType::SemaphoreCloudHiddenEffect) && !card.CanBeUsedByBooster(RewardType::TrashCan) &&
           !card.CanBeUsedByPowerUp(RewardType::MagnetPowerUp);
}

// Any open card is enough, even if it doesn't fit now: the player can draw or buy more cards until one fits. Covered cards are only enough
// if an element of the table will uncover them by itself.
bool DeadEndCheck::CanContinue(const SolitaireEngine& engine) {
    bool isAnyCardCovered = false;
    bool areCoversMoving = false;
    for (auto* element : engine.TableController.AllTableElements()) {
        if (!element->IsInPlay())
            continue;
        if (dynamic_cast<const IAddsCards*>(element))
            return true;
        if (dynamic_cast<const IRestacksCards*>(element))
            areCoversMoving = true;

        auto* card = element->AsCard();
        if (!card || IsOutOfReach(*card))
            continue;
        if (card->IsOpen())
            return true;
        isAnyCardCovered = true;
    }
    return isAnyCardCovered && areCoversMoving;
}

bool DeadEndCheck::IsDeadEnd(const SolitaireEngine& engine) {
    return !CanContinue(engine) && engine.TableController.HasAnyElementLeftOnBoard();
}

bool DeadEndCheck::IsAnyCardVisible(const SolitaireEngine& engine) {
    for (auto* card : engine.TableController.GetTableCards()) {
        auto* track = card->GetEffect(CardEffectType::LuggageTrack);
        bool isHidden = track && track->IsHiding();
        if (card->IsOpen() && !isHidden)
            return true;
    }
    return false;
}
