/*
 * Maps each placement of a rewarded video to its ad ids, one per platform, and picks the id for
 * the platform that the game runs on.
 */
#pragma once

#include "Records/VideoAds/VideoAdsPlacement.h"
#include "Services/Bundles/DataAssetSettings.h"

// The iOS id is used only if the platform is "IPhonePlayer"; every other platform gets the Android
// id.
struct RewardedAdSettings {
    std::string iOSAdUnit, androidAdUnit;
    RECORD(RewardedAdSettings, iOSAdUnit, androidAdUnit)
    const std::string& GetAdUnit() const { return AssetBundleManager::Platform == "IPhonePlayer" ? iOSAdUnit : androidAdUnit; }
};

struct PredefinedRewardAds {
    VideoAdsPlacement Placement = VideoAdsPlacement::ExtraMoves;
    RewardedAdSettings Settings;
    RECORD(PredefinedRewardAds, Placement, Settings)
};

// The ids of the rewarded videos at the ad service.
struct VideoAdUnits : DataAssetSettings<VideoAdUnits> {
    std::vector<PredefinedRewardAds> RewardedAds;
    RECORD(VideoAdUnits, RewardedAds)

    const RewardedAdSettings* GetSettings(VideoAdsPlacement placement) const;
    std::string ValidateSettings() const;
};
