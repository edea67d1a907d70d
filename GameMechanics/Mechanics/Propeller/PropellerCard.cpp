#include "GameMechanics/Mechanics/Propeller/PropellerCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/Propeller/PropellerCardAction.h"

CARD_TYPE(PropellerCard, PropellerCard)
CARD_TYPE(ZeppelinCard, ZeppelinCard)

BaseCardAction& PropellerCard::CreateOwnAction() { return Controller.Make<PropellerCardAction>(*this); }
