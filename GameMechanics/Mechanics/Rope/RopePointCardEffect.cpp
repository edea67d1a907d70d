#include "GameMechanics/Mechanics/Rope/RopePointCardEffect.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/Rope/RopeElement.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

// Ignores the rope effect of the card, which would ask all connected cards again.
static bool CanLeave(Card& card) {
    if (!card.InTable())
        return true;
    if (card.HasOverridenEffects())
        return false;

    auto& rope = *card.GetEffect(CardEffectType::RopePoint);
    rope.CheckForBlockingAction = false;
    bool canPlay = card.CanPlay();
    rope.CheckForBlockingAction = true;
    return canPlay;
}

bool RopePointCardEffect::IsBlockingCardAction() const {
    for (auto* card : RopeElement::FindGroup(*MyCard))
        if (!CanLeave(*card))
            return true;
    return false;
}

bool RopePointCardEffect::CanBeUsedByBooster(RewardType booster) const {
    return booster == RewardType::HappyJoker || !IsBlockingCardAction();
}

void RopePointCardEffect::ChangeOwner(Card& newOwner) {
    for (int32_t rope : MySettings.RopeOwners)
        static_cast<RopeElement&>(MyCard->Controller.TableController.GetElement(rope)).ChangeOwner(*MyCard, newOwner);
    BaseCardEffect::ChangeOwner(newOwner);
}

std::string RopePointCardEffect::Describe() const {
    std::string text = "ropes";
    for (int32_t rope : MySettings.RopeOwners)
        text += Compose(' ', rope);
    return text;
}
