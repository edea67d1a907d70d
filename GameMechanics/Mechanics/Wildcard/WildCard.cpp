#include "GameMechanics/Mechanics/Wildcard/WildCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(Wildcard, WildCard)
