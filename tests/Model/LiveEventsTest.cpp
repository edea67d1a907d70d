#include "LiveEventNews.h"
#include "Model/LiveEvents/LiveEvent.h"
#include "Model/Player.h"

#include <set>

namespace {
// Those that the game would ask for after a level.
std::set<std::string> Wanted() {
    std::set<std::string> names;
    for (auto& [place, name, event] : ILiveEvent::All())
        if (event.instance().ShouldSync(LiveEventSyncReason::TimePassed))
            names.insert(std::string(name));
    return names;
}
}  // namespace

// An event may begin while the game is open. Only offers come with the login alone.
TEST_F(Player, AsksForEachEventThatItHasNoneOf) {
    constexpr auto Far = 95;
    for (int level : {1, Far}) {
        Reach(level);
        auto wanted = Wanted();
        EXPECT_EQ(wanted.size(), ILiveEvent::All().Values().size() - 2);
        EXPECT_FALSE(wanted.contains("ThreeWayOfferModel") || wanted.contains("OnePlusOneOfferModel"));
    }
}

TEST_F(Player, AsksForNoEventThatGoesOnButForTheNextOne) {
    const std::vector<std::string> events = {"cardMastery", "zoveduzAdivev", "balloonHunt", "hiddenGarden", "happyMeal",
                                             "luckyGuess",  "blackJack",     "rewardRoad",  "piggyBank"};
    const std::set<std::string> models = {"CardsMasteryModel", "ZoveduzAdivevModel", "BalloonHuntModel",
                                          "HiddenGardenModel", "HappyMealModel",     "LuckyGuessEventModel",
                                          "BlackJackModel",    "RewardRoadModel",    "PiggyBankModel"};
    auto news = NewsOf(events, Noon + Day);
    for (auto& event : ILiveEvent::All().Values())
        event.instance().OnSyncResponse(news);
    for (int level : {1, 95}) {  // it is waited for, or played
        Reach(level);
        for (auto& name : Wanted())
            EXPECT_FALSE(models.contains(name)) << name << " at level " << level;
    }
    At(Noon + Day);
    for (int level : {1, 95}) {
        Reach(level);
        auto wanted = Wanted();
        for (auto& name : models)
            EXPECT_TRUE(wanted.contains(name)) << name << " at level " << level;
    }
}
