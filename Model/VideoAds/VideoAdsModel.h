#pragma once

#include "Model/BaseModel.h"
#include "Model/VideoAds/MultiPlacementRewardedAd.h"
#include "Records/Login/DynamicSettings.h"

struct VideoAdsWallet;

// Decides where a video may be offered, and counts how many were watched there. To offer one, see View/VideoAds/VideoOffer.h.
class VideoAdsModel : public BaseModel<VideoAdsModel> {
public:
    std::unique_ptr<MultiPlacementRewardedAd> ExtraMoves, ExtraLevelCoins;  // null before the login
    bool Enabled = false, MobileAdsInitialized = false, ModelInitialized = false;
    VideoAdsSettings VideoAdsDynSettings;

    ::VideoAdsWallet& VideoAdsWallet() const;
    bool CanUseVideoAd(VideoAdsPlacement placement) const;
    bool IsAnyAdPlacementReady() const;  // also true if the player has a skip-it, an item that replaces a video
    bool IsExtraCoinsVideoAdEnabled(VideoAdsPlacement placement) const { return CanUseVideoAd(placement) && IsAnyAdPlacementReady(); }
    bool IsStartLevelExtraCardVideoAdEnabled() const;
    bool IsRandomPowerUpVideoAdEnabled() const;
    bool CanUseDailyCoinsVideoAd() const;

    MultiPlacementRewardedAd* GetNextRewardedAd() const;  // null before the login
    void OnVideoAdRewarded(VideoAdsPlacement placement);
    void OnAdsInitialized();

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnStartLevel() override;
    void OnLevelFinished(const LevelFinishedArgs& levelFinishedArgs) override;

private:
    void Preload(MultiPlacementRewardedAd* ad) const;
    static bool HasSkipIt();
    static bool IsBonusLevelNext();
};
