#pragma once

#include "Utility/Record.h"

// The places in the game that offer a rewarded video.
ENUM(VideoAdsPlacement, int32_t, ExtraMoves, FreeLife, ExtraLevelCoins, JungleOffer, FamilyCharacter, CardMasterySave, StartLevelExtraCard,
     DailyCoins, RandomPowerUp, RewardRoad)
