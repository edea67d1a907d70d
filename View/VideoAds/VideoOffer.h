#pragma once

#include "Engine/Routines/Routine.h"
#include "Records/VideoAds/VideoAdsPlacement.h"

enum class RewardSource : int32_t;

// A video, or a skip-it in place of one: what every button does that offers something for a video. When it may be offered,
// VideoAdsModel says.
//
//     if (co_await VideoOffer::Take(VideoAdsPlacement::FreeLife, RewardSource::FreeLifeAd))
//         WalletModel::Instance().AddLives(1);
//
class VideoOffer {
public:
    // Whether the player has earned it. Tells what went wrong; a second tap meanwhile does nothing. By the time this answers the
    // video has been counted: whoever gives more for the first ones finds that out before.
    static Answer<bool> Take(VideoAdsPlacement placement, RewardSource source);
};
