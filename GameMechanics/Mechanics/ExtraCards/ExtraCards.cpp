#include "GameMechanics/Mechanics/ExtraCards/ExtraCards.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/ExtraCards/ExtraCardAction.h"

CARD_TYPE(ExtraCards, ExtraCards)

BaseCardAction& ExtraCards::CreateOwnAction() { return Controller.Make<ExtraCardAction>(*this); }
