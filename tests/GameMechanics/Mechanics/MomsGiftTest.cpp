#include "../TestLevel.h"

#include "GameMechanics/Mechanics/MomsGift/MomsGiftLevelController.h"

#include <gtest/gtest.h>

TEST(MomsGift, BringsCardsUnderTheLevelsOwnFirstOnes) {
    for (bool isEnabled : {true, false}) {
        TestLevel level;
        level.config.MomsGiftLevelStarter = {isEnabled, 1, 3, {{MomsGiftRewardType::ExtraCard, 2}}};
        level.Put(1, "9H").Start({"5C", "2C", "4D"});
        auto& stock = level.engine->StockController;
        auto& cards = level.engine->Rule<MomsGiftLevelController>().StartExtraCards();
        EXPECT_EQ(stock.CardCount(), isEnabled ? 4 : 2) << "one is drawn";
        ASSERT_EQ(cards.size(), isEnabled ? 2u : 0u);
        if (isEnabled) {
            EXPECT_EQ(cards[0], stock.GetCardByIndex(3));
            EXPECT_EQ(cards[1], level.engine->WastePileController.GetTopItem());
        }
    }
}
