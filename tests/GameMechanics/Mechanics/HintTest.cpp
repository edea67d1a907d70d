#include "../TestLevel.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Hint/HintCardEffect.h"

#include <gtest/gtest.h>

// The effect of a CardDealer that has dealt its cards is inactive. It would refuse copters if it were asked.
TEST(Hint, ChangesNothingForCopters) {
    TestLevel level;
    level.Put(1, "5H", {0, 0})
        .With(R"({"EffectType": "CardDealer"})")
        .Change(R"({"CardDealerOptions": {"cards": [{"ElementType": "Card"}], "spawnRects": [[0, 0, 100, 100]]}})")
        .Start({"9D"});
    auto& card = level[1];
    card.GetEffect(CardEffectType::CardDealer)->Deactivate();
    auto state = level.State();
    int weight = card.GetPropellerWeight({}, nullptr, nullptr);
    card.AddEffect(&HintCardEffect::CreateDefault(card));
    EXPECT_TRUE(card.CanBeUsedByPropeller());
    EXPECT_EQ(card.GetPropellerWeight({}, nullptr, nullptr), weight);
    EXPECT_EQ(level.State(), state);
}
