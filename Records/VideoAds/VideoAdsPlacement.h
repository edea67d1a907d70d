#pragma once

#include "Utility/Record.h"

// Where a video is offered.
enum class VideoAdsPlacement : int32_t {
    ExtraMoves,
    FreeLife,
    ExtraLevelCoins,
    JungleOffer,
    FamilyCharacter,
    CardMasterySave,
    StartLevelExtraCard,
    DailyCoins,
    RandomPowerUp,
    RewardRoad,
};
ENUM_NAMES(VideoAdsPlacement, ExtraMoves, FreeLife, ExtraLevelCoins, JungleOffer, FamilyCharacter, CardMasterySave, StartLevelExtraCard,
           DailyCoins, RandomPowerUp, RewardRoad)
