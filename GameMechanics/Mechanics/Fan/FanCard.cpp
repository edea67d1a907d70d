#include "GameMechanics/Mechanics/Fan/FanCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/Fan/FanCardAction.h"

CARD_TYPE(FanCard, FanCard)

BaseCardAction& FanCard::CreateOwnAction() { return Controller.Make<FanCardAction>(*this); }
