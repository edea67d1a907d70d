#include "Features/CookieRush/CookieRushModel.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Player.h"

namespace {
// Player 5 takes part in Cookie Rushes. The game's requests reach no server.
class CookieRushEvent : public Player {
protected:
    static constexpr int64_t Me = 5, End = Noon + Day;

    CookieRushEvent() {
        login.user.id = Me;
        LogIn();
        ReachLevel(60);
    }

    // Returns the event as the server sends it. The id 0 means that the player hasn't joined yet, so there are no competitors.
    static CookieRush Of(int64_t id, int32_t points = 0) {
        CookieRush news{.id = id, .eventEndTimestamp = End, .unlockLevel = 56, .previewLevel = 54};
        if (id == 0)
            return news;
        news.leaderboardEndTimestamp = Noon + Hour;
        news.users.push_back({.userMsg = {.id = 7}, .points = 30});
        news.users.push_back({.userMsg = {.id = Me}, .points = points});
        news.rewards = {{1, {Reward::FromCoins(1000)}}, {2, {Reward::FromCoins(100)}}};
        return news;
    }
    void Receive(const std::optional<CookieRush>& news) {
        auto members = Json::Object();
        if (news)
            members.Set("cookieRush", Json::Parse(ToJson(*news)));
        rush.OnSyncResponse({std::move(members)});
    }
    static void Win(int32_t cookies) {
        LevelFinishedArgs args;
        args.Won = true;
        args.CookieRushPoints = cookies;
        args.LevelConfig = std::make_shared<const LevelConfig>();
        UserStateModel::Instance().OnLevelFinished(args);
    }
    bool EnablesCookieRush(LevelDifficulty difficulty = LevelDifficulty::Regular) {
        LevelConfig config;
        config.LevelJourneySettings.UserDifficulty = difficulty;
        rush.PrepareLevel(config);
        return config.LevelLiveEvents.EnabledCookieRush;
    }

    CookieRushModel& rush = CookieRushModel::Instance();
};
}  // namespace

TEST_F(CookieRushEvent, LastsOneHourAndPaysPrizeOnce) {
    Receive(Of(0));
    EXPECT_EQ(rush.EndTimestamp(), End);
    EXPECT_FALSE(EnablesCookieRush());
    Receive(Of(3));
    EXPECT_EQ(rush.EndTimestamp(), Noon + Hour);
    EXPECT_TRUE(EnablesCookieRush());
    EXPECT_FALSE(EnablesCookieRush(LevelDifficulty::Bonus));
    Win(20);
    Win(11);
    EXPECT_EQ(rush.Position(), 0);
    Receive(Of(3, 20));  // this answer was sent before the wins
    EXPECT_EQ(rush.Me()->points, 31);

    At(Noon + Hour + 1);
    EXPECT_FALSE(EnablesCookieRush());
    Win(50);
    EXPECT_EQ(rush.EarnedPoints, 0);
    int64_t coins = wallet.Coins();
    rush.FinishEvent();
    Receive(Of(3, 31));
    rush.FinishEvent();
    EXPECT_EQ(wallet.Coins() - coins, 1000);
    EXPECT_FALSE(rush.Record());
}

TEST_F(CookieRushEvent, JoiningGivesUnlimitedLivesOnce) {
    Receive(Of(0));
    EXPECT_FALSE(wallet.LivesUnlimited());
    Receive(Of(3));
    EXPECT_TRUE(wallet.LivesUnlimited());
    EXPECT_TRUE(rush.ClaimLifeReward);
    Win(0);
    EXPECT_FALSE(rush.ClaimLifeReward);
    auto until = wallet.Wallet().Lives.UnlimitedLivesTimestamp;
    LogIn();
    Receive(Of(3));
    EXPECT_EQ(wallet.Wallet().Lives.UnlimitedLivesTimestamp, until);
}

TEST_F(CookieRushEvent, ShowsBadgeForEachNewEvent) {
    auto hasBadge = [] { return NotificationBadge::Find(BadgeType::CookieRush)->GetData().IsActive(); };
    Receive(Of(0));
    EXPECT_TRUE(hasBadge());
    rush.OnSeen();
    EXPECT_FALSE(hasBadge());
    Receive(std::nullopt);
    EXPECT_EQ(rush.Stage(), CompetitionStage::None);
    auto next = Of(0);
    next.eventEndTimestamp += Day;
    Receive(next);
    EXPECT_TRUE(hasBadge());
}
