#pragma once

#include "Utility/Record.h"

// Where a video is offered.
ENUM(VideoAdsPlacement, int32_t, ExtraMoves, FreeLife, ExtraLevelCoins, JungleOffer, FamilyCharacter, CardMasterySave, StartLevelExtraCard,
     DailyCoins, RandomPowerUp, RewardRoad)
