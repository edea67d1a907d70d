#include "../TestLevel.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Factory/FactoryElement.h"

#include <gtest/gtest.h>

namespace {
// The machine of the factory is 400 units from the end of the belt. The cards are 100, 300, 600 and 900 units from this end.
struct FactoryLevel : TestLevel {
    explicit FactoryLevel(const char* product, const char* last = "{}") {
        Put(Compose(R"({"ElementType": "Factory", "Id": 100, "RayCastSize": [200, 3000], "BottomPosition": [0, -300, 0],)",
                    R"("ModulePosition": [0, 100, 0], "ModuleSize": [200, 100, 0], "ProductSettings": )", product, "}"));
        Put(1, "7H", {0, -200}).Put(2, "7H", {0, 0}).Put(3, "7H", {0, 300}).Put(4, "7H", {0, 600}).Change(last);
    }
    std::string Fault() { return config.LevelSettings.Board.allTableObjects[0]->Validate(config.LevelSettings); }
    // Returns the ids of the cards with this effect, active or not.
    std::string With(CardEffectType type) {
        std::string ids;
        for (int id : {1, 2, 3, 4})
            if ((*this)[id].GetEffect(type))
                ids += std::to_string(id);
        return ids;
    }
};
constexpr auto Ice = R"({"EffectType": "Freeze"})";
}  // namespace

TEST(Factory, FreezesCardsThatPassItsMachine) {
    FactoryLevel level(Ice);
    level.Start({"6S", "6C", "8C", "6S"});
    auto start = level.State();
    EXPECT_FALSE(level.Tap(2)) << "below the machine";
    level.Tap(1);
    EXPECT_EQ(level.With(CardEffectType::Freeze), "3") << "it has just come to the machine";
    level.Draw();
    EXPECT_TRUE(level.Tap(2));
    EXPECT_EQ(level.With(CardEffectType::Freeze), "34");
    level.Draw();
    level.Tap(3);
    EXPECT_FALSE(level[3].HasActiveEffect(CardEffectType::Freeze));
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Factory, SkipsCardsThatCannotHaveItsEffect) {
    struct Case {
        const char *product, *card, *served;
    };
    constexpr auto MagicCrate = R"({"EffectType": "MagicBox", "BoxEffectSettings": {"StartOpen": true}})";
    for (auto [product, card, served] : {Case{Ice, "{}", "34"},
                                         {Ice, R"({"CardType": "PairCard"})", "3"},
                                         {MagicCrate, "{}", "34"},
                                         {MagicCrate, R"({"CardType": "DoubleJoker"})", "3"},
                                         {MagicCrate, R"({"EffectsList": [{"EffectType": "Scarf"}]})", "3"}}) {
        FactoryLevel level(product, card);
        EXPECT_EQ(level.Fault(), "");
        level.Start({"8S", "8C", "6S"});
        level.Tap(1);
        level.Draw();
        level.Tap(2);
        EXPECT_EQ(level.With(CardEffectType::Freeze) + level.With(CardEffectType::MagicBox), served);
    }
}

TEST(Factory, RejectsBombAsProduct) { EXPECT_EQ(FactoryLevel(R"({"EffectType": "Bomb"})").Fault(), "Bomb is not supported for factory!"); }

TEST(Factory, AddsEffectAfterOtherFollowUpMoves) {
    constexpr auto Fan = R"({"CardType": "FanCard"})", Cactus = R"({"CardType": "PairCard", "Parameter": 3})",
                   Pot = R"({"CardType": "PairCard", "PairCardType": "WaterPot"})";
    for (bool isPairing : {false, true}) {
        FactoryLevel level(Ice);
        level.Put(5, "7H", {-50, -250}, isPairing ? List<int32_t>{} : List<int32_t>{6}).Change(isPairing ? Cactus : Fan);
        level.Put(6, "7H", {300, 0}).Change(isPairing ? Pot : "{}").Put(7, "2H", {300, 200}).Start({"6S", "8S"});
        for (int id : {3, 4})
            level[id].SettingsInfo.BlockedBy = {7};  // covered, so that a fan doesn't blow it away
        auto start = level.State();
        level.Tap(1);
        level.Draw();
        EXPECT_EQ(level.With(CardEffectType::Freeze), "") << "the nearest card is still there";
        level.Tap(6);
        EXPECT_EQ(level.With(CardEffectType::Freeze), "3") << isPairing;
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}
