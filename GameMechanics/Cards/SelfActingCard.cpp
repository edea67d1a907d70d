#include "GameMechanics/Cards/SelfActingCard.h"

#include "GameMechanics/UserActions/BaseCardAction.h"

BaseUserAction* SelfActingCard::CreateDefaultAction() { return CanPlay() ? &CreateOwnAction() : Card::CreateDefaultAction(); }

// Lets the card act after a move if nothing lies on it any more, neither another card nor an effect such as ice.
void SelfActingCard::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!InTable() || !IsOpen())
        return;
    bool isFrozenOrSimilar = HasOverridenEffects();  // a tap has to remove the ice first
    if (isFrozenOrSimilar)
        return;

    // If the move has just removed the ice from this card, let the player see that first.
    auto* ownersCardAction = owner.AsCardAction();
    bool wasThisCardTapped = ownersCardAction && &ownersCardAction->BaseCard == this;
    auto& action = CreateOwnAction();
    action.VisualDelay = owner.VisualDelay + (wasThisCardTapped ? 0.4f : 0);
    actions.push_back(&action);
}
