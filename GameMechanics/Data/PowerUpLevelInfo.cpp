#include "GameMechanics/Data/PowerUpLevelInfo.h"

#include "GameMechanics/Data/RewardType.h"

RECORD_MEMBERS(PowerUpLevelInfo, RewardType, ReturnIfUnused, IsIntroduction, IsUnlimited)
