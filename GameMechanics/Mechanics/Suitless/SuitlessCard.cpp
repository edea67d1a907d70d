/*
 * Links the card type to its class, whose behaviour is inline.
 */
#include "GameMechanics/Mechanics/Suitless/SuitlessCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(SuitlessCard, SuitlessCard)
