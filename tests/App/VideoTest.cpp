#include "App/PlayersDevice.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/VideoAds/AdsConsentController.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Ads/TestVideoAds.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"
#include "View/Popup/PopupManager.h"
#include "View/VideoAds/TestVideoPopup.h"
#include "View/VideoAds/VideoOffer.h"

namespace {
class VideoAds : public PlayersDevice {
protected:
    VideoAds() { IVideoAds::Use(std::make_unique<TestVideoAds>()); }
    ~VideoAds() { videos.MobileAdsInitialized = false; }

    void Start(std::initializer_list<VideoOrder> orders = {}) {
        for (auto& order : orders)
            TestVideoAds::Instance().AddAnswer(order);
        ASSERT_TRUE(LogIn());
        AdsConsentController::Instance();
        ASSERT_TRUE(StepUntil([&] { return videos.MobileAdsInitialized; }));
        for (int i = 0; i < 5; ++i)
            world.Step(0.01f);
    }
    struct Viewer final : RoutineOwner {
        int yes = 0, no = 0;
        void EarnReward(VideoAdsPlacement placement = VideoAdsPlacement::ExtraMoves) {
            StartRoutine([this, placement]() -> Routine {
                bool isWatched = co_await VideoOffer::EarnReward(placement, RewardSource::FreeLifeAd);
                ++(isWatched ? yes : no);
            });
        }
    };

    VideoAdsModel& videos = VideoAdsModel::Instance();
    WalletModel& wallet = WalletModel::Instance();
    Viewer viewer;
};
}  // namespace

TEST_F(VideoAds, ExtraMovesAllowThreeVideosInTwoHours) {
    Start({{VideoAnswer::Watched, -1}});
    EXPECT_FALSE(videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves));  // not offered to beginners
    ProgressionModel::Instance().ReachLevel(13);
    for (int i = 1; i <= 3; ++i) {
        EXPECT_TRUE(videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves));
        viewer.EarnReward();
        viewer.EarnReward();  // a second tap does nothing
        ASSERT_TRUE(StepUntil([&] { return viewer.yes == i; }));
    }
    EXPECT_EQ(viewer.no, 3);
    EXPECT_EQ(wallet.Wallet().totalAdsWatched, 3);
    EXPECT_FALSE(videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves));
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + 120 * Millis::Minute, 0);
    EXPECT_TRUE(videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves));
}

TEST_F(VideoAds, NextTapWorksAfterFailedVideo) {
    Start({{VideoAnswer::NothingToLoad, 2}, {VideoAnswer::Failed}, {VideoAnswer::ClosedEarly}, {VideoAnswer::Silent}});
    for (int i = 1; i <= 4; ++i) {
        viewer.EarnReward();
        // One of the videos never answers. The player must not wait for it for ever.
        ASSERT_TRUE(StepUntil([&] { return viewer.no == i; }, 0.1f)) << i;
    }
    viewer.EarnReward();
    ASSERT_TRUE(StepUntil([&] { return bool(PopupManager::Instance().GetPopup<TestVideoPopup>()); }));
    EXPECT_TRUE(MultiPlacementRewardedAd::HasAnyActive);
    EXPECT_TRUE(StepUntil([&] { return viewer.yes == 1; }, 0.1f, 100));
    EXPECT_FALSE(MultiPlacementRewardedAd::HasAnyActive);
    EXPECT_EQ(wallet.Wallet().totalAdsWatched, 1);
}

// The player closes the popup that offers the video while it is loading, and may open the popup again.
TEST_F(VideoAds, LoadedVideoIsShownOnlyWhilePopupIsOpen) {
    Start({{VideoAnswer::Silent}, {VideoAnswer::Show, -1, 0.3}});
    auto isShown = [] { return bool(PopupManager::Instance().GetPopup<TestVideoPopup>()); };
    auto takeAndLeave = [&] {
        Viewer impatient;
        impatient.EarnReward();
        world.Step(0.01f);
        EXPECT_FALSE(isShown());
    };
    takeAndLeave();
    viewer.EarnReward();
    ASSERT_TRUE(StepUntil(isShown));
    ASSERT_TRUE(StepUntil([&] { return viewer.yes == 1; }, 0.1f, 100));
    takeAndLeave();
    ASSERT_TRUE(StepUntil([&] { return videos.ExtraMoves->IsReady(); }));
    for (int i = 0; i < 5; ++i)
        world.Step(0.01f);
    EXPECT_FALSE(isShown());
}

TEST_F(VideoAds, SkipItReplacesVideoWhenNoAdsAreAvailable) {
    ASSERT_TRUE(LogIn());
    videos.MobileAdsInitialized = false;  // after a slow login some videos may already be available
    EXPECT_FALSE(videos.CanUseVideoAd(VideoAdsPlacement::FreeLife));
    wallet.AddSkipIts(1);
    EXPECT_TRUE(videos.CanUseVideoAd(VideoAdsPlacement::FreeLife) && videos.IsAnyAdPlacementReady());
    viewer.EarnReward(VideoAdsPlacement::FreeLife);
    EXPECT_EQ(viewer.yes, 1);
    EXPECT_EQ(wallet.SkipItAmount(), 0);
    EXPECT_EQ(wallet.Wallet().totalAdsWatched, 0);
}

TEST_F(VideoAds, AdNetworksReceiveConsentOfPlayer) {
    struct ScriptedAds final : IVideoAds, RoutineOwner {
        std::optional<AdError> error;
        bool mayAsk = true, hasConsented = true;
        std::string heard;

        Answer<std::optional<AdError>> UpdateConsent(bool) override { co_return std::nullopt; }
        Answer<std::optional<AdError>> ShowConsentForm() override { co_return error; }
        bool CanRequestAds() const override { return mayAsk; }
        bool HasConsented() const override { return hasConsented; }
        void SendConsentToNetworks(bool hasConsented, bool doNotSell) override {
            heard = std::string(hasConsented ? "agreed" : "refused") + (doNotSell ? "" : ", may be sold");
        }
        Answer<std::vector<AdapterStatus>> Start() override { co_return {}; }
        Answer<LoadedAd> Load(std::string) override { co_return {}; }
    };
    struct Case {
        std::optional<AdError> error;
        bool mayAsk, hasConsented;
        const char* heard;
    };
    for (auto& [error, mayAsk, hasConsented, heard] :
         {Case{{}, true, true, "agreed"}, {{}, true, false, "refused"}, {{}, false, true, ""}, {AdError{7, "no form"}, true, true, ""}}) {
        auto ads = std::make_unique<ScriptedAds>();
        ads->error = error;
        ads->mayAsk = mayAsk;
        ads->hasConsented = hasConsented;
        auto& used = *ads;
        IVideoAds::Use(std::move(ads));
        videos.MobileAdsInitialized = false;
        auto flow = Ref<AdsConsentController>(AdsConsentController::Instance());
        for (int i = 0; i < 5; ++i)
            world.Step(0.01f);
        EXPECT_EQ(used.heard, heard);
        EXPECT_EQ(videos.MobileAdsInitialized, *heard != 0);
        flow->Object().Destroy();
        world.Step(0.01f);
    }
}
