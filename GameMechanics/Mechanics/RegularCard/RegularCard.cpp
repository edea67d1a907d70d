#include "GameMechanics/Mechanics/RegularCard/RegularCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(Regular, RegularCard)
