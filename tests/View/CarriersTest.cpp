#include "View/LevelPlayer.h"
#include "View/Level/Mechanics/RedCarpet/RedCarpetView.h"

// The rules free the cards below a carpet from left to right, so its right end must stay in place.
TEST(RedCarpet, RollsUpFromItsLeftEnd) {
    Download downloaded(910, R"({"Input": {"Board": {"allTableObjects": [
        {"ElementType": "RedCarpet", "Id": 100, "Size": [116, 100], "Conditions": [
            {"CardFilter": {"TargetColor": "Red"}, "BlockedBy": [1]}, {"CardFilter": {"TargetColor": "Red"}, "BlockedBy": [1]}]},
        {"ElementType": "Card", "Id": 1, "BlockedBy": [100, 100]},
        {"ElementType": "Card", "Id": 2, "position": [0, -250], "CardType": "DoubleJoker"}]}}, "Seeds": {"startDeckSize": 5}})");
    LevelPlayer player(910);
    player.WaitForAnimations();
    player.Wait(3);
    auto carpet = player.screen->FindView<RedCarpetView>(player.Engine().TableController.GetElement(100));
    auto before = carpet->mainHolder->Object().WorldRect();
    EXPECT_NEAR(before.Centre().x, carpet->Object().WorldRect().Centre().x, 1);
    player.TapCard(2);
    player.WaitForAnimations();
    auto after = carpet->mainHolder->Object().WorldRect();
    EXPECT_LT(after.Size().x, before.Size().x * 0.6f);
    EXPECT_NEAR(after.max.x, before.max.x, 1);
}

TEST(PlayedCards, FlyBelowLevelGoals) {
    Download downloaded(910, R"({"Input": {"Board": {"allTableObjects": [
        {"ElementType": "Card", "Id": 1, "position": [0, 325], "CardType": "DoubleJoker"},
        {"ElementType": "Card", "Id": 2, "position": [0, -325]}]}}, "Seeds": {"startDeckSize": 5}})");
    LevelPlayer player(910);
    player.WaitForAnimations();
    auto view = player.screen->GetCardViewRenderer(1);
    player.TapCard(1);
    float highest = 0;
    for (int i = 0; i < 40; ++i, player.Step())
        highest = std::max(highest, view->Object().Position().y);
    auto table = player.screen->levelTableViewController->Object().WorldRect();
    EXPECT_LT(highest, table.max.y);
    EXPECT_EQ(errors, "");
}
