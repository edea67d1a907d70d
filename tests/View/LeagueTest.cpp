#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "RestlessHomePlayer.h"
#include "Services/Preferences/UserKeystore.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Utility/Time/Millis.h"
#include "View/Areas/UnlockAreaPopup.h"
#include "View/Popup/StartLevelPopup/RewardBonusStartLevelController.h"
#include "View/SolitaireLeague/SolitaireLeagueBtnController.h"
#include "View/SolitaireLeague/SolitaireLeaguePopups.h"

namespace {
// A player who has won the whole journey.
class LeaguePlayer : public RestlessHomePlayer {
public:
    enum class Rooms { Unfinished, Finished };

    explicit LeaguePlayer(Rooms rooms = Rooms::Finished) {
        auto levels = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
        ProgressionModel::Instance().ReachLevel(levels + 1);
        WalletModel::Instance().AddStars(levels - WalletModel::Instance().Stars());
        Furnish(rooms);
        for (auto key : {"GardenLeagueKey", "SolitaireLeagueClientPointsKey"})  // left by earlier leagues
            UserKeystore::DeleteKey(key);
        ComeHome({});
    }
    ~LeaguePlayer() { Receive(std::nullopt); }

    // Finishes the current room. With Rooms::Finished, also finishes all rooms after it.
    static void Furnish(Rooms rooms) {
        auto& areas = AreasModel::Instance();
        areas.AutoCompleteFully();
        if (rooms == Rooms::Unfinished)
            return;
        while (areas.CanStartNextArea()) {
            areas.StartNextArea(areas.CurrentAreaData());
            areas.AutoCompleteFully();
        }
    }
    // Passes on what the server says of the league. With id 0 the player can join it.
    static void Receive(std::optional<int64_t> id, int64_t end = GameTime::UtcNowTimestamp() + Millis::Hour) {
        auto news = Json::Object();
        if (id) {
            SolitaireLeague league{.id = *id, .endTimestamp = end, .unlockLevel = 1, .rewards = {{10, 0, Prize}}, .currentPosition = 2};
            news.Set("solitaireLeague", Json::Parse(ToJson(league)));
        }
        SolitaireLeagueModel::Instance().OnSyncResponse({std::move(news)});
    }
    template <class T>
    static bool IsOpen() {
        return !!PopupManager::Instance().GetPopup<T>();
    }

    static inline const Reward Prize = Reward::FromCoins(1'000'000'000);
    SolitaireLeagueModel& league = SolitaireLeagueModel::Instance();
};
}  // namespace

// Returns which button home shows: that of the league, or the one for build mode.
static std::string ButtonAtHome() {
    auto& areas = *AreaController::Instance;
    auto league = areas.standInHolder->FindAllInSubtree<SolitaireLeagueBtnController>();
    EXPECT_NE(!league.empty(), areas.btnTasks->IsActive());
    if (league.empty())
        return "rooms";
    auto& rank = league[0]->rankLabel;
    return rank->Object().IsActive() ? Compose("place ", rank->text) : "league";
}

TEST(SolitaireLeague, CanBeJoinedOnlyAfterAllRoomsAreFurnished) {
    LeaguePlayer player(LeaguePlayer::Rooms::Unfinished);
    player.WaitUntilIdle();
    LeaguePlayer::Receive(0);
    player.TapPlay();
    ASSERT_TRUE(player.IsOpen<SolitaireLeagueFinishTasksPopup>());
    player.Tap(*player.FindShown("Play"));
    player.Wait(1);
    EXPECT_TRUE(player.IsOpen<UnlockAreaPopup>());
    EXPECT_EQ(ButtonAtHome(), "rooms");

    auto& areas = AreasModel::Instance();
    auto stars = WalletModel::Instance().Stars();
    areas.StartNextArea(areas.CurrentAreaData());
    WalletModel::Instance().AddStars(-stars);  // levels don't bring any stars now
    player.ComeHome({});
    player.WaitUntilIdle();
    player.TapPlay();
    EXPECT_TRUE(player.IsOpen<StartLevelPopup>());

    WalletModel::Instance().AddStars(stars);
    LeaguePlayer::Furnish(LeaguePlayer::Rooms::Finished);
    player.ComeHome({});
    EXPECT_EQ(ButtonAtHome(), "league");
    player.WaitUntilIdle();
    player.TapPlay();
    EXPECT_TRUE(player.IsOpen<JoinSolitaireLeaguePopup>());
    EXPECT_EQ(errors, "");
}

TEST(SolitaireLeague, StarCounterLeadsToRoomsAfterLastLevel) {
    LeaguePlayer player(LeaguePlayer::Rooms::Unfinished);
    player.WaitUntilIdle();
    player.Tap(*player.FindShown("Stars"));
    player.Wait(1);
    EXPECT_TRUE(player.IsOpen<UnlockAreaPopup>());
    EXPECT_EQ(errors, "");
}

TEST(SolitaireLeague, IsAnnouncedOnlyWhenLastLevelIsWon) {
    LevelPlayer player(7);
    auto& progression = ProgressionModel::Instance();
    int last = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
    for (int level : {last - 1, last, last + 1}) {
        progression.ReachLevel(level);
        player.Begin(7);
        progression.ReachLevel(level + 1);
        auto popup = LevelEndedPopup::Show(*player.screen, true);
        EXPECT_EQ(popup->journeyWonHolder->IsActive(), level == last) << level;
        EXPECT_EQ(popup->titleParam->ShownText(), level > last ? "Just for fun" : Compose("Level ", level));
    }
}

TEST(SolitaireLeague, LevelCanStartWithoutJoiningWhenServerIsSilent) {
    LeaguePlayer player;
    LeaguePlayer::Receive(0);
    player.WaitUntilIdle();
    player.TapPlay();
    player.Tap(*player.FindShown("Play"));
    player.WaitFor([&] { return player.IsOpen<StartLevelPopup>(); });
    EXPECT_FALSE(player.IsOpen<JoinSolitaireLeaguePopup>());
    EXPECT_EQ(ButtonAtHome(), "league");
    player.GoToNextLevel();
}

TEST(SolitaireLeague, DoesNotReplaceRetryOfLostLevel) {
    LeaguePlayer player;
    player.WaitUntilIdle();
    player.TapPlay();
    player.GoToNextLevel();
    player.WaitFor([&] { return player.screen->AnimationIntroFinished; });
    LeaguePlayer::Receive(0);  // the league begins during the level
    player.GiveUp();
    player.WaitFor([&] { return player.IsOpen<StartLevelPopup>(); });
    EXPECT_FALSE(player.IsOpen<JoinSolitaireLeaguePopup>());
    player.GoToNextLevel();
    EXPECT_EQ(errors, "");
}

TEST(SolitaireLeague, CountsItsLevelsInRounds) {
    LeaguePlayer player;
    LeaguePlayer::Receive(3);
    player.ComeHome({});
    player.WaitUntilIdle();
    EXPECT_EQ(ButtonAtHome(), "place 3");
    for (int round : {1, 2}) {
        auto reads = [&](std::string_view label) { return player.FindShown(label)->Get<Label>()->ShownText(); };
        EXPECT_EQ(reads("LevelLabel"), Compose("League round ", round));
        player.TapPlay();
        EXPECT_EQ(reads("Title"), Compose("League round ", round));
        player.GoToNextLevel();
        auto& level = player.Engine().LevelConfig();
        EXPECT_EQ(level.LevelLiveEvents.SolitaireLeagueRound, round);
        EXPECT_EQ(level.LevelWallet.CoinReward->MaxCoins, EconomySettings::Instance().gardenLeagueCoinReward.MaxCoins);
        player.WaitUntilIdle();  // plays the level, which has a single card
    }
    EXPECT_EQ(errors, "");
}

TEST(SolitaireLeague, StartPopupHidesCoinsOfHardLevelWhenLeagueBegins) {
    LeaguePlayer player;
    UserData::Current->Get<ProgressionData>().EndGameInfo->LevelJourneySettings.UserDifficulty = LevelDifficulty::Hard;
    auto popup = StartLevelPopup::Show({}, {});
    player.Wait(0.5f);
    auto banner = popup->Object().FindAllInSubtree<RewardBonusStartLevelController>().at(0);
    EXPECT_TRUE(banner->coinHolder->IsActive());
    LeaguePlayer::Receive(3);
    player.Wait(1.5f);
    EXPECT_FALSE(banner->coinHolder->IsActive());
}

TEST(SolitaireLeague, ShowsRoomsButtonWhenThereAreNewRooms) {
    LeaguePlayer player;
    LeaguePlayer::Receive(3);
    AreasModel::Instance().StartOver();
    player.ComeHome(Played(true));
    player.WaitUntilIdle();
    EXPECT_EQ(ButtonAtHome(), "rooms");
    EXPECT_EQ(errors, "");
}

TEST(SolitaireLeague, PaysEachPrizeOnceWithRandomTaps) {
    LeaguePlayer player;
    auto prizes = [] { return WalletModel::Instance().Coins() / LeaguePlayer::Prize.Amount; };
    for (int64_t id = 1; id <= 4; ++id) {
        int64_t now = GameTime::UtcNowTimestamp();
        for (auto [heard, end] : {std::pair(int64_t{0}, now + 100'000), {id, now + 100'000}, {id, now - 1}}) {
            LeaguePlayer::Receive(heard, end);
            for (int i = 0; i < 12; ++i)
                player.DoRandomAction();
        }
        player.WaitUntilIdle();
        player.ComeHome({});  // if the last level was won, home shows the result only now
        player.WaitFor([&] {
            auto result = PopupManager::Instance().GetPopup<SolitaireLeagueLeaderboardPopup>();
            return !player.league.IsJoined() || (result && result->claimButtonHolder->IsActive());
        });
        player.WaitUntilIdle();
        EXPECT_EQ(prizes(), id);
        LeaguePlayer::Receive(id, now - 1);
        player.ExpectHome();
    }
}
