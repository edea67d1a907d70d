/*
 * Finds the ad ids for a placement by linear search; validation uses the same search to make sure
 * that two placements have an entry.
 */
#include "Settings/VideoAdUnits.h"

const RewardedAdSettings* VideoAdUnits::GetSettings(VideoAdsPlacement placement) const {
    for (auto& ad : RewardedAds)
        if (ad.Placement == placement)
            return &ad.Settings;
    return nullptr;
}

std::string VideoAdUnits::ValidateSettings() const {
    bool isFine = GetSettings(VideoAdsPlacement::ExtraLevelCoins) && GetSettings(VideoAdsPlacement::ExtraMoves);
    return isFine ? "" : "There must be a video for ExtraLevelCoins and one for ExtraMoves!";
}
