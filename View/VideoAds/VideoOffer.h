#pragma once

#include "Engine/Routines/Routine.h"
#include "Records/VideoAds/VideoAdsPlacement.h"

enum class RewardSource : int32_t;

// Shows a video, or uses up one of the player's skip-its instead. Every button that offers something for a video calls EarnReward().
// VideoAdsModel knows when a video may be offered.
//
//     if (co_await VideoOffer::EarnReward(VideoAdsPlacement::FreeLife, RewardSource::FreeLifeAd))
//         WalletModel::Instance().AddLives(1);
//
class VideoOffer {
public:
    // Returns whether the player has earned the reward. Tells the player if there was no video. While another call is running, returns
    // false at once. The video is already counted when this returns: if your reward depends on the number of videos, determine it before.
    static Answer<bool> EarnReward(VideoAdsPlacement placement, RewardSource source);
};
