/*
 * Checks what a watched video gives the player: extra cards once the stock is used up in a level,
 * and a life with a bonus card before one. Both tests start from VideoPlayer, which puts a test ad
 * service in place that answers Watched. The first test is one continuous story, in which each row
 * goes on with the wallet and video count that the row before left.
 */
#include "LevelPlayer.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Services/Ads/TestVideoAds.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"
#include "View/Level/BuyMovesAdController.h"

namespace {
// A player in a level who watches each video to its end.
struct VideoPlayer : LevelPlayer {
    // The order matters: the answer goes to the service that Use has just installed, and it is
    // ready before the model hears that ads can be shown.
    VideoPlayer() : LevelPlayer(14) {
        IVideoAds::Use(std::make_unique<TestVideoAds>());
        TestVideoAds::Instance().AddAnswer({VideoAnswer::Watched, -1});
        VideoAdsModel::Instance().OnAdsInitialized();
    }
};
}  // namespace

TEST(VideoCards, AreOfferedInThreeLevelsAndThenNotForTwoHours) {
    VideoPlayer player;
    auto& wallet = WalletModel::Instance();
    int64_t start = GameTime::UtcNowTimestamp();
    struct Case {
        const char* what;
        int minutes, skipIts;
        bool isOffered;
        int videos;
    };
    for (auto& [what, minutes, skipIts, isOffered, videos] :
         {Case{"first", 0, 0, true, 1}, Case{"second", 0, 0, true, 2}, Case{"third", 0, 0, true, 3}, Case{"fourth", 0, 0, false, 3},
          Case{"before two hours are over", 119, 1, false, 3}, Case{"with a skip-it", 121, 1, true, 3}}) {
        SCOPED_TRACE(what);
        // Minutes count from the fixed start, not from the previous row, so 119 and 121 fall just
        // before and just after the end of the two hours.
        GameTime::InitializeServerTime(start + minutes * Millis::Minute, 0);
        // Adds the difference, so the wallet holds exactly skipIts: with 0 held and 1 wanted it
        // adds 1.
        wallet.AddSkipIts(skipIts - wallet.SkipItAmount());
        auto& button = player.screen->FindPart<BuyMovesAdController>()->Object();
        EXPECT_FALSE(button.IsActive());
        player.DrawAll();
        ASSERT_EQ(button.IsActive(), isOffered);
        if (isOffered) {
            player.Tap(button);
            player.WaitFor([&] { return player.Engine().StockController.CardCount() == 3; });
            EXPECT_EQ(wallet.SkipItAmount(), 0);
            player.WaitForAnimations();
            player.ExpectScreenMatchesRules();
            player.DrawAll();
            EXPECT_FALSE(button.IsActive());
        }
        // A running total: it stays 3 in the last row too, where the offer uses up the skip-it and
        // no video is counted.
        EXPECT_EQ(wallet.Wallet().totalAdsWatched, videos);
        player.GiveUp();
        PopupManager::Instance().RemoveAllPopups();
        player.Begin(14);
        player.WaitFor([&] { return player.screen->AnimationIntroFinished; });
    }
    // The clock is shared by the whole process, so it is set back for the tests that follow.
    GameTime::InitializeServerTime(start, 0);
    EXPECT_EQ(errors, "");
}

TEST(VideoBeforeLevel, GivesLifeAndStartsLevelOnce) {
    VideoPlayer player;
    auto& wallet = WalletModel::Instance();
    player.GiveUp();
    wallet.AddLives(-wallet.Lives());
    player.Wait(1.6f);
    player.Tap(*player.FindShown("PlayLevel"));
    player.Wait(1.6f);
    // The second tap must have no effect of its own; the single bonus card and single life below
    // show that the video counted once.
    player.TapTwice("StartVideoAd");
    player.WaitFor([&] { return !player.screen; });
    player.GoToNextLevel();
    player.WaitFor([&] { return player.screen->AnimationIntroFinished; });
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    EXPECT_EQ(player.screen->LevelConfig().LevelProgressionStats.VideoAdBonusCard, 1);
    EXPECT_EQ(wallet.Lives(), 1);
    EXPECT_EQ(errors, "");
}
