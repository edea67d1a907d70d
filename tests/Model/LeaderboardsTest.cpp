#include "Features/Leaderboards/LeaderboardsModel.h"
#include "Model/Player.h"
#include "Model/User/UserModel.h"

namespace {
LeaderboardUser Row(int64_t id, int32_t points, int32_t leaguePoints = 0) {
    return {.userMsg = {.id = id}, .points = points, .solitaireLeaguePoints = leaguePoints};
}

std::vector<int64_t> Ids(const std::vector<LeaderboardUser>& list) {
    std::vector<int64_t> ids;
    for (auto& row : list)
        ids.push_back(row.userMsg.id);
    return ids;
}

// Player 5, whose device has saved the rankings of an earlier day.
class Leaderboards : public Player {
protected:
    static constexpr int64_t Me = 5;

    Leaderboards() {
        login.user.id = Me;
        login.user.username = "Tilda";
    }

    void Begin(const LeaderboardData& kept) { BeginWith(ToJson(kept)); }
    void BeginWith(std::string kept) {
        UserKeystore::AddString(LeaderboardsModel::LeaderboardFetchKey, std::move(kept));
        LogIn();
    }
    static void Win(bool isEndGame = false, bool isLeague = false) {
        LevelConfig config;
        config.LevelProgressionStats.IsEndGame = isEndGame;
        config.LevelLiveEvents.IsSolitaireLeague = isLeague;
        End(std::move(config), true);
    }
    std::vector<int32_t> MyPoints() {
        std::vector<int32_t> points;
        for (auto* entry : model.MyEntries()) {
            EXPECT_EQ(entry->userMsg.id, Me);
            points.push_back(entry->points);
        }
        return points;
    }

    LeaderboardsModel& model = LeaderboardsModel::Instance();
};
using Points = std::vector<int32_t>;
}  // namespace

TEST_F(Leaderboards, SortsByPointsThenLeaguePointsThenId) {
    Begin({.globalLeaderboards = {Row(9, 3), Row(7, 8, 1), Row(8, 8), Row(6, 8, 2), Row(4, 8)}});
    model.SortPlayerLeaderboards();
    EXPECT_EQ(Ids(model.GlobalLeaderboards()), (std::vector<int64_t>{6, 7, 4, 8, 9}));
}

TEST_F(Leaderboards, FindsPlayersEntriesInsideAndOutsideLists) {
    struct Case {
        const char* what;
        LeaderboardData data;
        Points points;
    };
    const Case cases[] = {
        {"in both lists", {.globalLeaderboards = {Row(1, 9), Row(Me, 3)}, .countryLeaderboards = {Row(Me, 4)}, .me = Row(Me, 1)}, {3, 4}},
        {"in the country's", {.globalLeaderboards = {Row(1, 9)}, .countryLeaderboards = {Row(2, 5), Row(Me, 4)}, .me = Row(Me, 1)}, {4}},
        {"in neither", {.globalLeaderboards = {Row(1, 9)}, .me = Row(Me, 1)}, {1}},
        {"nowhere", {.globalLeaderboards = {Row(1, 9)}}, {}},
        {"an empty one", {.me = LeaderboardUser()}, {}},
    };
    for (auto& [what, data, points] : cases) {
        Begin(data);
        EXPECT_EQ(MyPoints(), points) << what;
    }
}

TEST_F(Leaderboards, PlayerMovesUpWithEachWin) {
    Begin({.globalLeaderboards = {Row(1, 9), Row(2, 4), Row(3, 4), Row(Me, 3)},
           .countryLeaderboards = {Row(2, 4), Row(3, 4)},
           .globalPosition = 4,
           .localPosition = 4});
    Win(true);
    Win(false, true);
    EXPECT_EQ(MyPoints(), Points{3}) << "levels beyond the journey bring no point";
    EXPECT_EQ(model.GlobalPosition(), 4);

    Win();
    EXPECT_EQ(Ids(model.GlobalLeaderboards()), (std::vector<int64_t>{1, 2, 3, Me}));
    EXPECT_EQ(Ids(model.CountryLeaderboards()), (std::vector<int64_t>{2, 3})) << "third, below the list";
    Win();
    EXPECT_EQ(Ids(model.GlobalLeaderboards()), (std::vector<int64_t>{1, Me, 2, 3}));
    EXPECT_EQ(Ids(model.CountryLeaderboards()), (std::vector<int64_t>{Me, 2})) << "comes up into the list";
    EXPECT_EQ(MyPoints(), (Points{5, 5}));
    for (int i = 0; i < 3; ++i)
        Win();
    EXPECT_EQ(model.GlobalPosition(), 1);
    EXPECT_EQ(model.LocalPosition(), 1) << "places begin at 1";
}

TEST_F(Leaderboards, StartsEmptyWithoutReadableCache) {
    for (auto* kept : {"", "{}", "{\"globalLeaderboards\": [{", "[7]"}) {
        Begin({.globalLeaderboards = {Row(1, 9), Row(Me, 3)}, .countryName = "Norge", .globalPosition = 2});
        EXPECT_EQ(model.CountryName(), "Norge");
        BeginWith(kept);
        EXPECT_TRUE(model.GlobalLeaderboards().empty()) << kept;
        EXPECT_EQ(model.CountryName(), "") << kept;
        EXPECT_TRUE(model.FetchLeaderboards().IsRunning()) << "the game must still load the rankings: " << kept;
        Win();
        EXPECT_TRUE(MyPoints().empty()) << kept;
        EXPECT_TRUE(model.GlobalLeaderboards().empty()) << kept;
    }
}

TEST_F(Leaderboards, FetchesAtMostEveryFiveMinutes) {
    auto start = GameTime::UtcNowTimestamp();
    LogIn();
    struct Case {
        int64_t after;
        bool asks;
    };
    for (auto [after, asks] : {Case{5 * Minute - 1000, false}, {5 * Minute + 1000, true}, {-Minute, true}}) {
        At(start + after);
        EXPECT_EQ(model.ShouldFetch(), asks) << after;
    }
}

TEST_F(Leaderboards, ShowsNewUsernameImmediately) {
    Begin({.globalLeaderboards = {Row(1, 9), Row(Me, 3)}});
    struct Page : Trackable {
        int updates = 0;
    } page;
    model.OnMyEntriesUpdated.Subscribe(page, [&] { ++page.updates; });
    UserModel::Instance().UpdateUsername("Mathilda");
    EXPECT_EQ(model.GlobalLeaderboards()[1].userMsg.username, "Mathilda");
    EXPECT_EQ(model.GlobalLeaderboards()[0].userMsg.username, "");
    EXPECT_EQ(page.updates, 1);
}
