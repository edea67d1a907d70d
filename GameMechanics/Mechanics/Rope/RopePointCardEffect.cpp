#include "GameMechanics/Mechanics/Rope/RopePointCardEffect.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/Rope/RopeElement.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

// Cards that are connected by ropes leave the table together. Returns whether this card is ready to leave, or has already left.
static bool CanLeave(Card& card) {
    if (!card.InTable())
        return true;
    bool isCovered = card.HasOverridenEffects();  // a tap would only remove something from the card, for example ice
    if (isCovered)
        return false;

    auto& rope = *card.GetEffect(CardEffectType::RopePoint);
    rope.CheckForBlockingAction = false;  // or CanPlay() would ask all connected cards again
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
