#include "GameMechanics/Mechanics/Fan/FanCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/Fan/FanCardAction.h"

CARD_TYPE(FanCard, FanCard)

void FanCard::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!InTable() || !IsOpen() || HasOverridenEffects())
        return;
    auto& action = Controller.Make<FanCardAction>(*this);
    auto* ownersCard = owner.AsCardAction();
    action.VisualDelay = ownersCard && &ownersCard->BaseCard == this ? 0.4f : 0;
    actions.push_back(&action);
}
