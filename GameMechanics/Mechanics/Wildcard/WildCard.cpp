/*
 * Lets power-ups other than the zeppelin use a wildcard, while the class refuses propellers and
 * all boosters.
 */
#include "GameMechanics/Mechanics/Wildcard/WildCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/RewardType.h"

CARD_TYPE(Wildcard, WildCard)

bool WildCard::CanBeUsedByPowerUp(RewardType powerUp) const { return powerUp != RewardType::ZeppelinPowerUp; }
