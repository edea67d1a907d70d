#include "../TestLevel.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/CollectingElement.h"

#include <gtest/gtest.h>

namespace {
// A mailbox over card 1, with letters on the cards 2 to 4; 5 can't carry one.
struct MailLevel : TestLevel {
    explicit MailLevel(const char* more = "") {
        Put(1, "KH", {}, {100}).Put(Compose(R"({"ElementType": "Mailbox", "Id": 100, "Amount": 9)", more, "}"));
        Put(2, "7H").Put(3, "7H").Put(4, "7H").Put(5, "3H").With(R"({"EffectType": "Freeze"})");
    }
    std::string Mail() {
        auto& box = static_cast<CollectingElement&>(engine->TableController.GetElement(100));
        return box.InTable() ? box.Describe() : "gone";
    }
    CardFilter Seal(int id) {
        auto* letter = (*this)[id].GetEffect(CardEffectType::MailBoxIngredient);
        return letter ? letter->MySettings.CardFiltersList.CardFilters.front() : CardFilter{CardFilterType::Rank};
    }
};
}  // namespace

TEST(MailBox, GetsLettersWhenWasteCardMatchesTheirSeal) {
    for (auto* type : {"RandomColor", "RandomSuit"}) {
        MailLevel level(Compose(R"(, "CardFilterType": ")", type, R"(")").c_str());
        level.Start({"2C", "2D", "2S", "2H", "2C", "2D", "2S", "2H", "2C", "2D", "2S", "2H", "2C", "2D", "2S", "2H"});
        auto start = level.State();
        EXPECT_EQ(level.Mail(), "0 of 3");
        EXPECT_FALSE(level.Seal(1).IsColorFilter() || level.Seal(5).IsColorFilter()) << "below the box, or in ice";
        for (int card : {2, 3, 4}) {
            for (bool isPosted = false; !isPosted;) {
                auto* top = level.engine->WastePileController.GetTopItem();
                bool matches = level.Seal(card).IsMatching(top->AsRanked()->RankInfo);
                isPosted = level.Tap(card);
                EXPECT_EQ(isPosted, matches);
                if (!isPosted)
                    level.Draw();
            }
            EXPECT_TRUE(level[card].InTable());
            EXPECT_EQ(level[card].CountEffectForGoal(CardEffectType::MailBoxIngredient), 0);
        }
        EXPECT_EQ(level.Mail(), "gone");
        EXPECT_TRUE(level[1].IsOpen());
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(MailBox, GetsLetterOfCardThatBoosterTakes) {
    MailLevel level;
    level.Start({"2C"});
    auto start = level.State();
    level.Use(RewardType::TrashCan, 3);
    EXPECT_FALSE(level[3].InTable());
    EXPECT_EQ(level.Mail(), "1 of 3");
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(MailBox, ReportsInvalidAmount) {
    for (int amount : {0, -1}) {
        LevelSettings level;
        level.Input = TestLevel().Put(Compose(R"({"ElementType": "Mailbox", "Id": 100, "Amount": )", amount, "}")).config.LevelSettings;
        EXPECT_EQ(level.FindFault(), Compose("Invalid amount for Mailbox (", amount, ")"));
    }
}
