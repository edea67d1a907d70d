#include "../TestLevel.h"

#include <gtest/gtest.h>

TEST(Dough, PullsItsCardsTogetherAndSpringsBack) {
    TestLevel level;
    level.Put(R"({"ElementType": "Dough", "Id": 100, "Size": [400, 600]})");
    for (int i = 0; i < 6; ++i)
        level.Put(i + 1, i % 2 ? "5H" : "6S", {0, i < 3 ? 200.0f + i * 10 : -200.0f - i * 10});
    level.Start({"2H", "2H", "2H", "2H", "2H", "5C"});
    auto start = level.State();
    std::vector<float> places;
    for (int i = 0; i < 4; ++i) {
        level.Draw();
        places.push_back(level[1].GetPosition().y);
    }
    EXPECT_EQ(places, (std::vector<float>{150, 100, 50, 200}));
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
    auto& top = *level.engine->TableController.GetTableCards()[0];
    level.Tap(top.Id);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Dough, DrawsCardsOverAllThatTheyCover) {
    TestLevel level;
    level.Put(R"({"ElementType": "Dough", "Id": 100, "Size": [400, 600]})");
    for (int i = 1; i <= 5; ++i) {
        List<int32_t> under;
        for (int above = i + 1; above <= 5; ++above)
            under.push_back(above);
        level.Put(i, "5H", {}, under);
    }
    level.Start({"2H"});
    for (int i = 1; i < 5; ++i)
        EXPECT_LT(level[i].CardIndex, level[i + 1].CardIndex) << i;
}
