#include "Features/CarRace/CarRaceModel.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Player.h"

namespace {
// Player 5 takes part in races. The game's requests reach no server.
class CarRaceEvent : public Player {
protected:
    static constexpr int64_t Me = 5, End = Noon + Day;
    struct Racer {
        int64_t id;
        int32_t points;
        int64_t arrived = 0;
    };

    CarRaceEvent() {
        login.user.id = Me;
        LogIn();
        ReachLevel(42);
    }

    static CarRace Of(int64_t id, const std::vector<Racer>& racers) {
        CarRace news{.id = id, .eventId = 100 + id, .eventEndTimestamp = End, .unlockLevel = 41, .previewLevel = 39, .targetLevel = 15};
        for (auto& racer : racers) {
            auto& user = news.users.emplace_back();
            user.userMsg.id = racer.id;
            user.points = racer.points;
            user.finishTimestamp = racer.arrived;
        }
        for (int32_t place : {1, 2, 3})
            news.rewards.push_back({place, {Reward::FromCoins(1000 / place)}});
        return news;
    }
    void Receive(const CarRace& news) {
        auto members = Json::Object();
        members.Set("carRace", Json::Parse(ToJson(news)));
        race.OnSyncResponse({std::move(members)});
    }
    static void Win(LevelDifficulty difficulty = LevelDifficulty::Regular) {
        LevelConfig config;
        config.LevelJourneySettings.UserDifficulty = difficulty;
        Player::End(std::move(config), true);
    }

    CarRaceModel& race = CarRaceModel::Instance();
};
}  // namespace

TEST_F(CarRaceEvent, EndsAfterThreeFinishersAndPaysOnlyThem) {
    struct Case {
        const char* what;
        std::vector<Racer> racers;
        bool isOver;
        int64_t coins;
    };
    for (auto& [what, racers, isOver, coins] :
         {Case{"two at the finish", {{Me, 14}, {7, 15, 1}, {8, 15, 2}, {9, 3}}, false, 0},
          Case{"three at the finish", {{Me, 14}, {7, 15, 1}, {8, 15, 2}, {9, 15, 3}}, true, 0},
          Case{"first", {{Me, 15, 5}, {7, 15, 6}, {8, 4}}, true, 1000}, Case{"second", {{Me, 15, 7}, {7, 15, 6}, {8, 4}}, true, 500},
          Case{"third, because the arrival time is unknown", {{Me, 15}, {7, 15, 6}, {8, 15, 8}, {9, 14}}, true, 333},
          Case{"fourth", {{Me, 15, 9}, {7, 15, 6}, {8, 15, 8}, {9, 15, 7}}, true, 0}, Case{"alone and slow", {{Me, 3}}, false, 0}}) {
        static int64_t id = 10;
        Receive(Of(++id, racers));
        EXPECT_EQ(race.IsFinished(), isOver) << what;
        int64_t before = wallet.Coins();
        race.FinishEvent();
        race.FinishEvent();
        EXPECT_EQ(wallet.Coins() - before, coins) << what;
        EXPECT_EQ(race.IsJoined(), !isOver) << what;
    }
    At(End + 1);
    EXPECT_TRUE(race.IsFinished());
    EXPECT_TRUE(race.FinishEvent().rewards.empty());
}

TEST_F(CarRaceEvent, CountsWinsUntilFinishAndIgnoresOutdatedAnswers) {
    auto before = Of(3, {{Me, 12}, {7, 14}});
    Receive(before);
    Win();
    EXPECT_EQ(race.EarnedPoints, 1);
    Win(LevelDifficulty::Bonus);
    EXPECT_EQ(race.EarnedPoints, 0);
    Receive(before);
    EXPECT_EQ(race.Me()->points, 13);
    EXPECT_EQ(race.Position(), 1);
    Win();
    Win();
    EXPECT_EQ(race.Position(), 0);
    Receive(before);
    EXPECT_TRUE(race.IsFinished());
    Win();
    EXPECT_EQ(race.EarnedPoints, 0);
    EXPECT_EQ(race.Me()->points, 15);
}

TEST_F(CarRaceEvent, PlayersKeepTheirLanes) {
    auto lanes = [&] {
        std::vector<int64_t> ids;
        for (auto& user : race.CurrentLanes())
            ids.push_back(user.userMsg.id);
        return ids;
    };
    Receive(Of(3, {{9, 1}, {8, 2}, {Me, 0}, {7, 15}}));
    EXPECT_EQ(lanes(), (std::vector<int64_t>{Me, 7, 8, 9, 0}));
    race.SaveLanes();
    Receive(Of(3, {{7, 15}, {9, 15}, {6, 0}, {Me, 3}, {4, 0}}));  // player 8 has left the race
    EXPECT_EQ(lanes(), (std::vector<int64_t>{Me, 7, 4, 9, 6}));
    race.SaveLanes();
    Receive(Of(4, {{9, 0}, {Me, 0}}));
    EXPECT_EQ(lanes(), (std::vector<int64_t>{Me, 9, 0, 0, 0}));
}

TEST_F(CarRaceEvent, ShowsBadgeForEachNewRace) {
    auto hasBadge = [] { return NotificationBadge::Find(BadgeType::CarRace)->GetData().IsActive(); };
    Receive(Of(0, {}));
    EXPECT_TRUE(hasBadge());
    race.OnSeen();
    EXPECT_FALSE(hasBadge());
    auto next = Of(0, {});
    next.eventId = 200;
    Receive(next);
    EXPECT_TRUE(hasBadge());
    ReachLevel(41);
    EXPECT_FALSE(hasBadge()) << "locked";
}
