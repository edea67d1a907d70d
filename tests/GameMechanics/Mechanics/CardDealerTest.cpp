#include "../TestLevel.h"

#include <gtest/gtest.h>

static constexpr const char* Deals =
    R"({"CardDealerOptions": {"cards": [{"ElementType": "Card"}, {"ElementType": "Card"}, {"ElementType": "Card"}], "spawnRects": [[0, 0, 100, 100]]}})";

TEST(CardDealer, DealsCardsOntoTableWhenItsCardIsPlayed) {
    TestLevel level;
    level.Put(1, "5H", {300, 0}).With(R"({"EffectType": "CardDealer"})").Change(Deals).Put(2, "6S", {0, 0}).Start({"6D"});
    auto start = level.State();
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(level.Tap(1));
        auto cards = level.engine->TableController.GetTableCards();
        ASSERT_EQ(cards.size(), 4u);
        EXPECT_FALSE(level[2].IsOpen());
        EXPECT_TRUE(cards[3]->IsOpen()) << "the last one lies on top";
        EXPECT_FALSE(cards[3]->Marked);
        EXPECT_TRUE(cards[3]->AsRanked()->RankInfo);
        level.Undo();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(CardDealer, DealsWhenCopterButNotTrashCanTakesItsCard) {
    for (bool isCopter : {true, false}) {
        TestLevel level;
        level.Put(1, "5H", {300, 0}).With(R"({"EffectType": "CardDealer"})").Change(Deals);
        level.Put(2, "KS", {-300, 0}, {3}).Put(3, "2S", {-300, 0}, {4}).Change(R"({"CardType": "PropellerCard"})");
        level.Put(4, "7S", {-300, 0}).Start({"2C", "6D"});
        auto start = level.State();
        if (isCopter)
            EXPECT_TRUE(level.Tap(4));
        else
            level.Use(RewardType::TrashCan, 1);
        EXPECT_FALSE(level[1].InTable());
        EXPECT_EQ(level.engine->TableController.GetTableCards().size(), isCopter ? 4u : 3u);
        level.Undo();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(CardDealer, DealsWhenACopterStartsFromItsCard) {
    for (bool isUncoveredByCopter : {false, true}) {
        TestLevel level;
        level.Put(1, "5H", {300, 0}, {2}).With(R"({"EffectType": "CardDealer"})").Change(Deals).Change(R"({"CardType": "PropellerCard"})");
        level.Put(2, "KS", {300, 0}).Put(3, "2S", {-300, 0}, {4}).Change(R"({"CardType": "PropellerCard"})");
        level.Put(4, "7S", {-300, 0}).Start({"2C", isUncoveredByCopter ? "6D" : "QD"});
        auto start = level.State();
        EXPECT_TRUE(level.Tap(isUncoveredByCopter ? 4 : 2));
        EXPECT_FALSE(level[1].InTable());
        EXPECT_EQ(level.engine->TableController.Count(), 7u) << "three cards were dealt";
        level.Undo();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(CardDealer, GivesRankToDealtCardsWithoutFixedRank) {
    constexpr auto Suited = R"({"CardDealerOptions": {"cards": [{"ElementType": "Card", "CardType": "StrictlyColor"},
        {"ElementType": "Card", "CardType": "StrictlyColor", "RiggedCard": {"Rank": 9}}], "spawnRects": [[0, 0, 100, 100]]}})";
    TestLevel level;
    level.Put(1, "5H", {300, 0}).With(R"({"EffectType": "CardDealer"})").Change(Suited).Start({"6D"});
    level.Tap(1);
    auto cards = level.engine->TableController.GetTableCards();
    ASSERT_EQ(cards.size(), 2u);
    EXPECT_TRUE(cards[0]->AsRanked()->RankInfo);
    EXPECT_EQ(cards[1]->AsRanked()->RankInfo.Rank, 9) << "the dealt card has a fixed rank";
}

// A card dealer adds cards during the game. But a domino gets its second rank when the level begins, and a pair or a random card needs
// other cards of the level.
TEST(CardDealer, ReportsCardTypesThatItCannotDeal) {
    for (auto type : {CardType::Domino, CardType::PairCard, CardType::Random, CardType::StrictlyColor}) {
        CardDealerOptions options{.cards = {}, .spawnRects = {{}}};
        options.cards.emplace_back(CardSettingsInfo::CreateDefaultSettings(type).Clone());
        EXPECT_EQ(options.Validate({}).empty(), type == CardType::StrictlyColor) << NameOf(type);
    }
}

// No card fits after the draw, so the player needs the cards of the bundle to go on.
TEST(CardDealer, DealtExtraCardsOpenWithNextDraw) {
    constexpr auto Bundle = R"({"CardDealerOptions": {"cards": [{"ElementType": "Card", "CardType": "ExtraCards", "Parameter": 2}],
        "spawnRects": [[0, 0, 100, 100]]}})";
    TestLevel level;
    level.Put(1, "5H", {300, 0}).With(R"({"EffectType": "CardDealer"})").Change(Bundle).Put(2, "KH", {-300, 0}).Start({"9D", "6D"});
    level.Tap(1);
    ASSERT_EQ(level.engine->TableController.GetTableCards().size(), 2u);
    EXPECT_TRUE(level.engine->GetMissedCards().empty());
    level.Draw();
    EXPECT_EQ(level.engine->StockController.CardCount(), 2);
}
