#include "Customer.h"
#include "Features/RewardRoad/RewardRoadModel.h"
#include "Services/Ads/TestVideoAds.h"
#include "View/RewardRoad/RewardRoadPopup.h"

// Twelve gifts for twelve videos or skip-its, however often the player taps. The last gift is the biggest.
TEST(RewardRoad, GivesOneGiftForEachVideoWithFastTaps) {
    Customer player({"rewardRoad"});
    IVideoAds::Use(std::make_unique<TestVideoAds>());
    TestVideoAds::Instance().AddAnswer({VideoAnswer::Watched, -1, 0.3});
    auto& road = RewardRoadModel::Instance();
    auto& wallet = WalletModel::Instance();
    wallet.AddSkipIts(3 - wallet.SkipItAmount());
    auto popup = player.WaitForPopup<RewardRoadPopup>();
    ASSERT_TRUE(popup);
    auto count = [&] { return road.State()->currentMilestoneIndex; };
    for (int taken = 0; taken < 12; ++taken) {
        EXPECT_EQ(count(), taken);
        for (int i = 0; i < 4; ++i) {
            for (size_t place : {0u, 1u})
                player.Tap(*popup->positions[place]);
            player.Wait(0.2f);
        }
        EXPECT_EQ(count(), taken + 1);
        EXPECT_EQ(wallet.SkipItAmount(), std::max(0, 2 - taken));
        if (taken < 11)
            player.WaitFor([&] {
                player.Wait(0.5f);
                if (PopupManager::Instance().NumOfPopups() > 1)
                    Input::Tap({20, 20});  // closes the popup with album pieces
                auto cards = popup->positions[0]->FindAllInSubtree<RewardRoadRenderer>();
                return !cards.empty() && !cards.front()->lockIcon->IsActiveSelf() && PopupManager::Instance().NumOfPopups() == 1;
            });
        player.Wait(2);
    }
    auto prize = player.WaitForPopup<RewardsPopup>();
    ASSERT_TRUE(prize);
    EXPECT_EQ(prize->RewardsHolder->Object().ChildCount(), 4);
    player.WaitUntilIdle();
    EXPECT_FALSE(popup);
    EXPECT_TRUE(Input::IsEnabled());
    EXPECT_EQ(errors, "");
}
