#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Records/LiveEvents/LiveEventSync.h"
#include "ServerTalk.h"
#include "Utility/Files/FileUtils.h"

namespace {
constexpr int64_t Marigold = 1'874'756'573;

class EarlierDatabase : public ServerTalk {
protected:
    EarlierDatabase() : ServerTalk(1'798'700'000'000, FileUtils::ReadFromFile("tests/Server", "FirstVersion.sql").value()) {}
};
}  // namespace

// If this fails after a change of the tables, read the comment at MessageFamily.
TEST_F(EarlierDatabase, GetsMissingColumnsAndKeepsPlayer) {
    auto login = FromJson<LoginResponse>(Send("/login", ToJson(LoginRequest{.userId = Marigold})));
    EXPECT_EQ(login.user.username, "Marigold");
    EXPECT_EQ(login.user.badgeId, 0);

    LiveEventSyncRequest sync;
    sync.flags.Set("syncSolitaireLeague", true);
    EXPECT_TRUE(Send(sync).Find("serverClock"));

    auto ranking = Send(FetchLeaderboardRequest{}).leaderboardData;
    EXPECT_EQ(ranking->me->points, 66);
}
