#include "Records/Competitions/SolitaireCupMessages.h"
#include "Records/Competitions/SolitaireLeagueMessages.h"
#include "Records/LiveEvents/LiveEventSync.h"
#include "Records/Login/LoginMessages.h"
#include "Server/GameServer.h"
#include "Server/LiveEvents.h"
#include "Server/Messages.h"
#include "Server/Population.h"
#include "TempFolder.h"

#include <gtest/gtest.h>

namespace {
constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;
constexpr int64_t Monday = 20'647 * Day;

// Players who talk to the server at any moment that suits the test.
class Competitions : public testing::Test {
protected:
    Competitions() { MessageFamily::MakeTables(database); }

    std::string Say(std::string_view path, const std::string& request) {
        Question question{server, database, now, me};
        auto answer = MessageFamily::Find(path)->answer(question, Json::Parse(request));
        me = question.userId;
        return answer;
    }
    template <class Request>
    auto Say(const Request& request) {
        return FromJson<typename Request::Response>(Say(Request::Url, ToJson(request)));
    }
    // On whatever device.
    void LogIn(int64_t id = 0) {
        ++now;
        Say("/login", ToJson(LoginRequest{.userId = id}));
    }
    template <class T>
    std::optional<T> Sync(const char* event) {
        return LiveEventSyncResponse{Say(LiveEventSyncRequest{.syncSolitaireCup = true, .syncSolitaireLeague = true})}.Find<T>(event);
    }
    std::optional<SolitaireCup> Cup() { return Sync<SolitaireCup>("solitaireCup"); }

    TempFolder folder;
    GameServer server{{folder.path}};
    Database database{":memory:"};
    int64_t now = Monday + Hour, me = 0;
};

template <class Row>
const Row& Find(const std::vector<Row>& rows, int64_t id) {
    return *std::find_if(rows.begin(), rows.end(), [&](auto& row) { return row.userMsg.id == id; });
}
}  // namespace

TEST_F(Competitions, ACupGoesFromItsOfferToItsFinish) {
    LogIn();
    auto offer = Cup();
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->id, 0);
    EXPECT_EQ(offer->endTimestamp, Monday + 2 * Day);
    EXPECT_EQ(offer->cupType, CupType::LevelWin);
    EXPECT_TRUE(offer->users.empty());

    int64_t id = Say(JoinLodestoneCupRequest{.currentLevel = 10, .initialPoints = 1}).solitaireCup->id;
    for (int32_t total = 2; total <= 100; ++total)
        Say(UpdateLodestoneCupPointsRequest{.leaderboardId = id, .newPoints = 1, .clientPoints = total});
    now = Monday + 2 * Day - 1;
    EXPECT_FALSE(Say(FinishLodestoneCupRequest{.leaderboardId = id}).success);

    now += 3 * Day;
    auto cup = Cup();
    ASSERT_TRUE(cup);
    EXPECT_EQ(cup->id, id);
    EXPECT_EQ(cup->currentPosition, 0);
    ASSERT_EQ(cup->users.size(), 50u);
    EXPECT_EQ(Find(cup->users, me).points, 100);
    EXPECT_GT(cup->users[1].points, 0);

    now = Monday + 9 * Day;
    for (int i = 0; i < 2; ++i) {
        auto answer = Say(FinishLodestoneCupRequest{.leaderboardId = id});
        EXPECT_TRUE(answer.success);
        ASSERT_TRUE(answer.newCup);
        EXPECT_EQ(answer.newCup->id, 0);
        EXPECT_EQ(answer.newCup->cupType, CupType::ScoreMultiplier);
        EXPECT_EQ(answer.newCup->lifeReward->Duration, 0);
    }
}
