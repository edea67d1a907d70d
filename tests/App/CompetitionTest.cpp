#include "App/PlayersDevice.h"
#include "Features/Areas/AreasModel.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/LiveEventSyncer.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Server/LiveEvents.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Utility/Time/DeviceClock.h"

namespace {
// A player among the local server's people.
class CompetingPlayer : public PlayersDevice {
protected:
    enum Kind { LanternCup, ButtonJar };

    void Run(const char* event, int32_t minutes, int32_t entry = 0) {
        LiveEvents(database).Change({event, minutes, entry}, DeviceClock::UtcNow());
    }
    // The player has seen its invitation.
    void BeginWith(Kind kind) {
        Run("solitaireCup", 1000, kind);
        ASSERT_TRUE(LogIn());
        ProgressionModel::Instance().Reach(11);
        ASSERT_EQ(cup.Stage(), CompetitionStage::Offered);
        cup.SetShownFirstTime(true);
    }
    void Win() {
        LevelConfig config;
        config.LevelJourneySettings.UserDifficulty = LevelDifficulty::Regular;
        config.LevelProgressionStats.IsEndGame = ProgressionModel::Instance().IsEndGame();
        LevelFinishedArgs args;
        args.Won = true;
        args.LevelConfig = std::make_shared<const LevelConfig>(std::move(config));
        UserStateModel::Instance().OnLevelFinished(args);
    }
    // Here and at the server.
    bool HasPoints(const Competition& competition, int32_t points) {
        return StepUntil([&] {
            return competition.Me() && competition.Me()->points == points &&
                   database.AskOne("SELECT points FROM competitors")["points"].AsInteger() == points;
        });
    }

    SolitaireCupModel& cup = SolitaireCupModel::Instance();
    SolitaireLeagueModel& league = SolitaireLeagueModel::Instance();
    Database database{folder + "/players.sqlite"};
};
}  // namespace

TEST_F(CompetingPlayer, JoinsOnceHoweverLongTheServerTakes) {
    BeginWith(LanternCup);
    server->Expect({.path = "/lodestone_cup/join", .delay = 0.5});
    server->Expect({.path = "/lodestone_cup/update_points", .isDropped = true});
    for (int level = 0; level < 3; ++level)
        Win();
    EXPECT_FALSE(cup.IsJoined());
    EXPECT_TRUE(HasPoints(cup, 3));
    EXPECT_TRUE(cup.ClaimLifeReward);
    EXPECT_TRUE(WalletModel::Instance().LivesUnlimited());
    auto lives = WalletModel::Instance().Wallet().Lives;
    world.Step(0.01f);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(HasPoints(cup, 3));
    EXPECT_EQ(ToJson(WalletModel::Instance().Wallet().Lives), ToJson(lives));
}

TEST_F(CompetingPlayer, GetsThePrizeOnceAlsoWhenTheServerDoesNotHearOfIt) {
    BeginWith(LanternCup);
    Win();
    ASSERT_TRUE(HasPoints(cup, 1));
    for (int level = 0; level < 60; ++level)
        Win();
    ASSERT_TRUE(StepUntil([&] { return cup.Position() == 0; }));
    Run("solitaireCup", 0);
    Run("solitaireCup", 1000, ButtonJar);
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(cup.IsFinished());

    server->Expect({.path = "/lodestone_cup/finish", .times = 2, .status = 503});
    auto prize = cup.FinishEvent();
    EXPECT_EQ(prize.rewardIndex, 1);
    world.Step(0.01f);
    auto purse = ToJson(WalletModel::Instance().Wallet());
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(StepUntil([&] { return cup.Stage() == CompetitionStage::Offered; }));
    EXPECT_TRUE(cup.IsScoreMultiplierCup());
    EXPECT_TRUE(cup.FinishEvent().rewards.empty());
    EXPECT_EQ(ToJson(WalletModel::Instance().Wallet()), purse);

    ProgressionModel::Instance().Reach(11);  // as behind the last level, where each join says the same
    cup.SetShownFirstTime(true);
    Win();
    EXPECT_TRUE(StepUntil([&] { return cup.IsJoined(); }));
}

TEST_F(CompetingPlayer, BeginsTheStreakAnewAfterAKilledLevel) {
    BeginWith(ButtonJar);
    for (int level = 0; level < 4; ++level)
        Win();
    ASSERT_TRUE(HasPoints(cup, 1 + 1 + 2 + 3));
    ASSERT_EQ(cup.CurrentScoreMultiplier, 5);
    UserStateModel::Instance().OnStartLevel();
    server->Expect({.path = "/live_events/sync", .times = 2, .status = 503});  // the login goes on without the cup
    ASSERT_TRUE(StartAgain());
    ASSERT_FALSE(cup.Record());
    LiveEventSyncer::Instance().SyncIfNeeded(LiveEventSyncReason::ReturnFromTheBackground);
    ASSERT_TRUE(StepUntil([&] { return cup.IsJoined(); }));
    EXPECT_EQ(cup.CurrentScoreMultiplier, 1);
    Win();
    ASSERT_TRUE(HasPoints(cup, 8));
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(cup.CurrentScoreMultiplier, 2);
}

TEST_F(CompetingPlayer, PlaysOnBehindTheLastLevelAndInTheLeagueInRounds) {
    ASSERT_TRUE(LogIn());
    auto& progression = ProgressionModel::Instance();
    auto levels = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
    progression.Reach(levels + 1);
    WalletModel::Instance().AddStars(levels);
    ASSERT_TRUE(league.ForceToFinishTasks());
    auto& rooms = AreasModel::Instance();
    for (rooms.AutoCompleteFully(); rooms.HasNextArea(); rooms.AutoCompleteFully())
        rooms.StartNextArea(rooms.CurrentAreaData());
    world.Step(0.01f);

    server->Expect({.times = -1, .status = 503});
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(league.ShouldJoin());
    EXPECT_GT(progression.NexLevel().InternalLevel, 0);

    server->ExpectNoTrouble();
    ASSERT_TRUE(StartAgain());
    ASSERT_TRUE(league.ShouldJoin());
    MainThreadUtil::Run(league.JoinEvent());
    ASSERT_TRUE(StepUntil([&] { return league.IsJoined(); }));
    EXPECT_EQ(league.Round(), 1);
    Win();
    Win();
    ASSERT_TRUE(HasPoints(league, 2));
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(league.Round(), 3);
    EXPECT_EQ(league.Me()->points, 2);
}
