#include "GameMechanics/Mechanics/ExtraCards/ExtraCards.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/ExtraCards/ExtraCardAction.h"

CARD_TYPE(ExtraCards, ExtraCards)

void ExtraCards::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!InTable() || !IsOpen() || HasOverridenEffects())
        return;
    auto& action = Controller.Make<ExtraCardAction>(*this);
    auto* ownersCard = owner.AsCardAction();
    action.VisualDelay = ownersCard && &ownersCard->BaseCard == this ? 0.4f : 0;
    actions.push_back(&action);
}
