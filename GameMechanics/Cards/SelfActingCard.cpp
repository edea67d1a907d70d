#include "GameMechanics/Cards/SelfActingCard.h"

#include "GameMechanics/UserActions/BaseCardAction.h"

BaseUserAction* SelfActingCard::CreateDefaultAction() { return CanPlay() ? &CreateOwnAction() : Card::CreateDefaultAction(); }

void SelfActingCard::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!InTable() || !IsOpen() || HasOverridenEffects())
        return;

    auto* ownersCardAction = owner.AsCardAction();
    bool wasThisCardTapped = ownersCardAction && &ownersCardAction->BaseCard == this;
    auto& action = CreateOwnAction();
    action.VisualDelay = owner.VisualDelay + (wasThisCardTapped ? 0.4f : 0);
    actions.push_back(&action);
}
