#include "GameMechanics/Cards/SelfActingCard.h"

#include "GameMechanics/UserActions/BaseCardAction.h"

BaseUserAction* SelfActingCard::CreateDefaultAction() { return CanPlay() ? &CreateOwnAction() : Card::CreateDefaultAction(); }

void SelfActingCard::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!InTable() || !IsOpen() || HasOverridenEffects())
        return;
    auto& action = CreateOwnAction();
    auto* ownersCard = owner.AsCardAction();
    action.VisualDelay = owner.VisualDelay + (ownersCard && &ownersCard->BaseCard == this ? 0.4f : 0);
    actions.push_back(&action);
}
