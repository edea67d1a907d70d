#include "Customer.h"
#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "View/ZoveduzAdivev/ZoveduzAdivevPopup.h"

#include <set>

// Wins and loses levels, opens and scrolls the popup, and claims gifts, up to the last house. Each gift can be claimed only once.
TEST(ZoveduzAdivev, CanBeFinishedWithRandomTaps) {
    Customer player({"zoveduzAdivev"}, 60 * 24);
    auto& dreams = ZoveduzAdivevModel::Instance();
    player.WaitUntilIdle();
    ASSERT_TRUE(dreams.IsParticipating());  // closing the invitation also joins
    int claimed = 0;
    for (int day = 0; day < 60 && !dreams.State()->AllRewardsClaimed(); ++day) {
        for (int level = 0; level < 3; ++level)
            UserStateModel::Instance().OnLevelFinished(Played(player.random.Range(0, 5) > 0));
        auto popup = ZoveduzAdivevPopup::Show();
        player.Wait(1);
        for (int i = 0; i < 15 && popup; ++i) {
            auto before = dreams.State()->stagesClaimed.size();
            Input::Tap(player.AnyButton());
            claimed += static_cast<int>(dreams.State()->stagesClaimed.size() - before);
            player.Wait(0.3f);
        }
        player.WaitUntilIdle();
        auto& stages = dreams.State()->stagesClaimed;
        EXPECT_EQ(std::set(stages.begin(), stages.end()).size(), stages.size());
    }
    EXPECT_GT(claimed, 3);
    EXPECT_TRUE(Input::IsEnabled());
    EXPECT_EQ(errors, "");
}

TEST(ZoveduzAdivev, ClaimButtonAppearsWhenRibbonReachesHouse) {
    Customer player({"zoveduzAdivev"}, 60 * 24);
    player.WaitUntilIdle();
    UserStateModel::Instance().OnLevelFinished(Played(true));
    auto popup = ZoveduzAdivevPopup::Show();
    player.Wait(0.3f);
    auto first = popup->Object().FindAllInSubtree<ZoveduzAdivevGoalRenderer>().front();
    EXPECT_EQ(first->claimButtonTransform->LocalScale().x, 0);
    player.Wait(3);
    EXPECT_EQ(first->claimButtonTransform->LocalScale().x, 1);
    EXPECT_EQ(errors, "");
}
