#include "GameMechanics/Cards/RegularCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(Regular, RegularCard)
