#include "App/PlayersDevice.h"
#include "Features/Guilds/GuildsModel.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/LiveEventSyncer.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Server/LiveEvents.h"
#include "Server/Population.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"

namespace {
// A player in a team of the local server.
class TeamPlayer : public PlayersDevice {
protected:
    static constexpr int64_t Owls = Population::FirstId, Foxes = Population::FirstId + 12;  // who let everybody in

    void Begin(const char* event) {
        LiveEvents(database).Change({event, 5000}, DeviceClock::UtcNow());
        ASSERT_TRUE(LogIn());
        ProgressionModel::Instance().Reach(71);
        world.Step(0.01f);
    }
    void Enter(int64_t guildId) {
        auto joining = guilds.JoinGuild(guildId, false);
        ASSERT_TRUE(StepUntil([&] { return !joining.IsRunning(); }));
        ASSERT_TRUE(guilds.MyGuild());
    }
    void Leave() {
        auto leaving = guilds.LeaveGuild();
        ASSERT_TRUE(StepUntil([&] { return !leaving.IsRunning(); }));
    }
    void Win(LevelDifficulty difficulty = LevelDifficulty::Regular) {
        LevelConfig config;
        config.LevelJourneySettings.UserDifficulty = difficulty;
        LevelFinishedArgs args;
        args.Won = true;
        args.LevelConfig = std::make_shared<const LevelConfig>(std::move(config));
        UserStateModel::Instance().OnLevelFinished(args);
    }
    // As if the others had been busy.
    void WindForTeam(int32_t points) {
        database.Ask("INSERT INTO teamGains SELECT groupId, guildId, -1, ? FROM teamCompetitors WHERE userId = ?",
                     {points, UserModel::UserId()});
        auto fetching = yarn.StartRoutine(yarn.FetchLeaderboards());
        ASSERT_TRUE(StepUntil([&] { return !fetching.IsRunning(); }));
    }

    GuildsModel& guilds = GuildsModel::Instance();
    KittyEventModel& yarn = KittyEventModel::Instance();
    Database database{folder + "/players.sqlite"};
};
}  // namespace

TEST_F(TeamPlayer, JoinsWithTheTeamAndWindsYarnForIt) {
    Begin("kittyEvent");
    ASSERT_EQ(yarn.Stage(), CompetitionStage::Offered);
    Win();  // without a team: for nobody
    Enter(Owls);
    ASSERT_TRUE(StepUntil([&] { return yarn.IsJoined(); }));
    int32_t before = yarn.Points();
    Win(LevelDifficulty::Hard);
    EXPECT_TRUE(StepUntil([&] { return yarn.Points() == before + 3; }));
    server->Expect({.path = "/kitty_event/update_points", .times = 2, .isLost = true});
    Win();
    ASSERT_TRUE(StepUntil([&] { return yarn.IndividualPoints() == 4; }));
    ASSERT_TRUE(StartAgain());
    Win();
    EXPECT_TRUE(StepUntil([&] { return yarn.Points() == before + 5; }));
}

// Also when the player has left by then, or when it never comes.
TEST_F(TeamPlayer, GetsAChestsGiftsOnceHoweverTheAnswerComes) {
    Begin("kittyEvent");
    Enter(Owls);
    ASSERT_TRUE(StepUntil([&] { return yarn.IsJoined(); }));
    Win();
    WindForTeam(5000);
    int64_t coins = WalletModel::Instance().Coins();
    auto earned = [&] { return WalletModel::Instance().Coins() - coins; };
    ASSERT_TRUE(yarn.CanClaim(0));
    server->Expect({.path = "/kitty_event/claim_reward", .delay = 0.5});
    auto opening = yarn.ClaimReward(0);
    yarn.ClaimReward(0);
    ASSERT_TRUE(StepUntil([&] { return !database.Ask("SELECT 1 FROM teamChests").empty(); }));
    Leave();
    EXPECT_FALSE(yarn.IsJoined());
    ASSERT_TRUE(StepUntil([&] { return !opening.IsRunning(); }));
    EXPECT_EQ(earned(), 200);

    ASSERT_TRUE(StepUntil([&] { return yarn.Stage() == CompetitionStage::Offered; }));
    Enter(Foxes);
    ASSERT_TRUE(StepUntil([&] { return yarn.IsJoined(); }));
    EXPECT_TRUE(yarn.IsClaimedTeamReward(0));
    WindForTeam(5000);
    EXPECT_FALSE(yarn.CanClaim(0));
    server->Expect({.path = "/kitty_event/claim_reward", .times = 2, .isDropped = true});
    opening = yarn.ClaimReward(1);
    ASSERT_TRUE(StepUntil([&] { return !opening.IsRunning(); }));
    EXPECT_EQ(earned(), 200);
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(earned(), 500);
    EXPECT_TRUE(yarn.IsClaimedTeamReward(1));

    // The end comes while the last one is asked for.
    server->Expect({.path = "/kitty_event/claim_reward", .delay = 0.5});
    opening = yarn.ClaimReward(2);
    GameTime::InitializeServerTime(yarn.EndTimestamp() + 1, 0);
    EXPECT_FALSE(yarn.FinishEvent().rewards.empty());
    int64_t inTheEnd = earned();
    EXPECT_GE(inTheEnd, 1000);
    ASSERT_TRUE(StepUntil([&] { return !opening.IsRunning(); }));
    EXPECT_EQ(earned(), inTheEnd);
}
