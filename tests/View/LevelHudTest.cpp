#include "View/LevelPlayer.h"

TEST(LevelGoals, PopACheckWheneverNothingIsLeft) {
    Download downloaded(905, R"({"Input": {"Board": {
        "allTableObjects": [{"ElementType": "Card", "Id": 1, "CardType": "DoubleJoker", "EffectsList": [{"EffectType": "Freeze"}]}]},
        "Seeds": {"startDeckSize": 5}}})");
    LevelPlayer player(905);
    auto cells = player.world.SceneRoot().FindAllBelow<LevelGoalRenderer>();
    ASSERT_EQ(cells.size(), 2);
    auto& ice = *cells[1];
    auto expect = [&](int left, bool pops) {
        EXPECT_EQ(player.LeftOf(ice), left);
        EXPECT_EQ(ice.completeVfx->IsPlaying() && ice.completeVfx->Object().IsActive(), pops);
        player.WaitForRest();
        player.ExpectTruth();
        EXPECT_FALSE(ice.completeVfx->IsPlaying());
    };
    expect(1, false);
    for (int time = 0; time < 2; ++time) {
        player.TapCard(1);
        expect(0, true);
        player.Undo();
        expect(1, false);
    }
}
