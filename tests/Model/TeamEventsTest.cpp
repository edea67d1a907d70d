#include "Communication/DnsResolver.h"
#include "Features/Guilds/GuildsModel.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Player.h"
#include "Model/User/UserModel.h"
#include "Records/Rewards/RewardSource.h"

namespace {
// Player 5 takes part in team events. The game's requests reach no server.
class TeamEvents : public Player {
protected:
    static constexpr int64_t Me = 5, End = Noon + Day;

    TeamEvents() {
        DnsResolver::MainServerAddress = "http://127.0.0.1:1";
        login.user.id = Me;
        Enter(7);
        ReachLevel(71);
    }
    ~TeamEvents() {
        login.guildInfo.reset();
        LogIn();
        DnsResolver::MainServerAddress.clear();
    }

    // Puts the player into this team; 0: into none.
    void Enter(int64_t guildId) {
        login.guildInfo = guildId > 0 ? std::make_shared<GuildInfo>(GuildInfo{.id = guildId, .name = "Owls"}) : nullptr;
        LogIn();
    }
    void LeaveTeam() {
        UserModel::Instance().Me.myGuild = nullptr;
        UserModel::Instance().GuildChanged.Raise();
    }
    // Returns the event Team Yarn, which the code calls KittyEvent. `claimed` lists the chests that the player has opened.
    static KittyEvent Yarn(int64_t id, int32_t teamPoints, int32_t myPoints, std::vector<int32_t> claimed = {}) {
        KittyEvent yarn{.id = id,
                        .liveEventId = 100,
                        .endTimestamp = End,
                        .unlockLevel = 61,
                        .previewLevel = 59,
                        .claimedRewards = std::move(claimed),
                        .teamRewards = {{50, {Reward::FromCoins(1)}}, {100, {Reward::FromCoins(10)}}, {200, {Reward::FromCoins(100)}}},
                        .individualRewards = {{1, Reward::FromCoins(5000)}, {3, Reward::FromCoins(1000)}},
                        .points = teamPoints};
        for (auto [userId, points] : {std::pair{int64_t(7), 20}, {Me, myPoints}, {8, 4}}) {
            auto& user = yarn.users.emplace_back();
            user.userMsg.id = userId;
            user.points = points;
        }
        return yarn;
    }
    void Receive(const std::optional<KittyEvent>& news) {
        auto members = Json::Object();
        if (news)
            members.Set("kittyEvent", Json::Parse(ToJson(*news)));
        yarn.OnSyncResponse({std::move(members)});
    }

    // The player's team is 7. The player wins 30 or 20 coins for the first or second place in it.
    static TeamBattle Fight(int64_t id, std::vector<std::pair<int64_t, int32_t>> teams, int32_t myPoints) {
        TeamBattle fight{.id = id,
                         .liveEventId = id * 100 + 1,
                         .unlockLevel = 61,
                         .endTimestamp = End,
                         .currentPosition = 3,  // the place of the player's team, only used if `teams` is empty
                         .teamRewards = {{1, Reward::FromCoins(1000)}, {3, Reward::FromCoins(300)}},
                         .individualRewards = {{1, Reward::FromCoins(30)}, {2, Reward::FromCoins(20)}}};
        for (auto [guildId, points] : teams)
            fight.teams.push_back({GuildInfo{.id = guildId}, points});
        for (auto [userId, points] : {std::pair{int64_t(77), 20}, {Me, myPoints}}) {
            auto& user = fight.users.emplace_back();
            user.userMsg.id = userId;
            user.points = points;
        }
        return fight;
    }
    void Receive(const TeamBattle& news) {
        auto members = Json::Object();
        members.Set("teamBattle", Json::Parse(ToJson(news)));
        fight.OnSyncResponse({std::move(members)});
    }

    KittyEventModel& yarn = KittyEventModel::Instance();
    TeamBattleModel& fight = TeamBattleModel::Instance();
};
}  // namespace

TEST_F(TeamEvents, OnlyPlayersWithPointsOpenReachedChests) {
    struct Case {
        int32_t teamPoints, myPoints;
        std::vector<int32_t> claimed;
        const char* open;
    };
    for (auto& [teamPoints, myPoints, claimed, open] :
         {Case{49, 9, {}, ""}, {50, 9, {}, "0"}, {250, 9, {}, "012"}, {250, 0, {}, ""}, {199, 1, {0}, "1"}, {250, 1, {0, 1, 2}, ""}}) {
        LogIn();
        Receive(Yarn(3, teamPoints, myPoints, claimed));
        std::string canOpen;
        for (int32_t chest = -1; chest < 4; ++chest)
            if (yarn.CanClaim(chest))
                canOpen += std::to_string(chest);
        EXPECT_EQ(canOpen, open) << teamPoints;
        EXPECT_EQ(NotificationBadge::Find(BadgeType::KittyEvent)->GetData().IsActive(), !canOpen.empty());
    }
}

TEST_F(TeamEvents, KittyEventEndPaysPlaceAndUnopenedChests) {
    struct Case {
        int32_t myPoints;
        std::vector<int32_t> claimed;
        int64_t coins;
    };
    int64_t id = 10;
    for (auto& [myPoints, claimed, coins] : {Case{30, {}, 5011}, {5, {0}, 1010}, {3, {0, 1}, 1000}, {0, {}, 0}}) {
        At(Noon);
        auto news = Yarn(++id, 150, myPoints, claimed);
        news.liveEventId = id * 100;
        Receive(news);
        At(End + 1);
        int64_t before = wallet.Coins();
        auto won = yarn.FinishEvent().rewards;
        EXPECT_EQ(wallet.Coins() - before, coins);
        EXPECT_EQ(won.size(), coins > 0 ? 1u : 0u);
        Receive(news);  // the server hasn't received the request yet
        EXPECT_FALSE(yarn.IsJoined());
        EXPECT_TRUE(yarn.FinishEvent().rewards.empty());
        EXPECT_EQ(wallet.Coins() - before, coins);
    }
}

TEST_F(TeamEvents, PlayerKeepsOwnPointsAfterLeavingTeam) {
    Receive(Yarn(3, 150, 12));
    Play(true);
    EXPECT_EQ(yarn.IndividualPoints(), 13);
    LeaveTeam();
    EXPECT_EQ(yarn.Stage(), CompetitionStage::Offered);
    EXPECT_EQ(yarn.Points(), 0);
    Play(true);  // without a team, the points don't count
    Receive(Yarn(3, 150, 12));  // the answer came late
    EXPECT_FALSE(yarn.IsJoined());
    Enter(9);
    Receive(Yarn(4, 20, 0));
    EXPECT_EQ(yarn.IndividualPoints(), 13);

    Receive(Yarn(4, 150, 13, {0}));
    LeaveTeam();
    EXPECT_EQ(yarn.Stage(), CompetitionStage::None) << "the server says what there is for a player who has opened a chest";
}

TEST_F(TeamEvents, EachKittyEventShowsItsInvitation) {
    Receive(Yarn(0, 0, 0));
    EXPECT_FALSE(yarn.ShownFirstTime());
    yarn.SetShownFirstTime(true);
    LogIn();
    Receive(Yarn(0, 0, 0));
    EXPECT_TRUE(yarn.ShownFirstTime());
    auto next = Yarn(0, 0, 0);
    next.liveEventId = 200;
    Receive(next);
    EXPECT_FALSE(yarn.ShownFirstTime());
}

TEST_F(TeamEvents, TeamBattlePaysTeamPlaceAndOwnPlace) {
    struct Case {
        std::vector<std::pair<int64_t, int32_t>> teams;
        int32_t myPoints, position;
        std::vector<int32_t> coins;
    };
    int64_t id = 10;
    for (auto& [teams, myPoints, position, coins] : {Case{{{9, 5}, {7, 8}}, 30, 0, {30, 1000}},
                                                     {{{9, 5}, {7, 5}, {6, 5}}, 3, 1, {20, 300}},
                                                     {{{9, 5}, {7, 8}}, 0, 0, {1000}},
                                                     {{{1, 9}, {2, 9}, {3, 9}, {7, 8}}, 21, 3, {30}},
                                                     {{}, 0, 2, {300}},  // only the server knows the places
                                                     {{{9, 5}}, 0, -1, {}}}) {
        At(Noon);
        Receive(Fight(++id, teams, myPoints));
        EXPECT_EQ(fight.TeamPosition(), position);
        At(End + 1);
        std::vector<int32_t> won;
        for (auto& reward : fight.FinishEvent().rewards)
            won.push_back(reward.Amount);
        EXPECT_EQ(won, coins);
    }
}

TEST_F(TeamEvents, TeamBattleEndsWhenServerSendsNone) {
    Receive(Fight(3, {{7, 1}}, 1));
    EXPECT_TRUE(fight.IsJoined());
    fight.OnSyncResponse({Json::Object()});
    EXPECT_EQ(fight.Stage(), CompetitionStage::None);
    Receive(Yarn(3, 1, 1));
    yarn.OnSyncResponse({Json::Object()});
    EXPECT_TRUE(yarn.IsJoined()) << "the player must stay in Team Yarn";
}
