#include "Features/KittyEvent/KittyEventModel.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Records/Guilds/GuildInfo.h"
#include "TeamPagePlayer.h"
#include "Utility/Time/Millis.h"
#include "View/Common/Toast.h"
#include "View/Competitions/TeamMembers.h"
#include "View/KittyEvent/KittyEventBtnController.h"
#include "View/KittyEvent/KittyEventPopups.h"
#include "View/TeamBattle/TeamBattleIconViewController.h"
#include "View/TeamBattle/TeamBattleLeaderboardList.h"
#include "View/TeamBattle/TeamBattlePopups.h"

#include <set>

namespace {
constexpr int64_t Me = 5;
constexpr int64_t Prize = 100'000'000;  // more than levels could ever bring

// A player with a hundred won levels and a team, who receives team events. No server answers.
class TeamEventPlayer : public RestlessHomePlayer {
public:
    TeamEventPlayer() {
        UserModel::Instance().Me.id = Me;
        Enter(7);
        TutorialModel::Instance().FinishTutorial(TutorialStep::EditNameTutorial, false);
        for (auto key : {"KittyEventClientPointsKey", "TeamBattleEventClientPointsKey"})  // left by earlier events
            UserKeystore::DeleteKey(key);
        yarn.SetShownFirstTime(false);
    }
    ~TeamEventPlayer() {
        yarn.Initialize({}, *UserStateModel::Instance().Data);
        fight.Initialize({}, *UserStateModel::Instance().Data);
        UserModel::Instance().Me.myGuild = nullptr;
    }

    static void Enter(int64_t guildId) {
        UserModel::Instance().Me.myGuild =
            guildId > 0 ? std::make_shared<GuildInfo>(GuildInfo{.id = guildId, .name = "Owls", .logo = "emblem_2"}) : nullptr;
    }
    // Returns a Team Yarn with a team of twenty, of whom half have helped. With myPlace 0 the list doesn't contain the player.
    static KittyEvent Yarn(int64_t id, int myPlace = 2, int32_t points = 120) {
        KittyEvent yarn{.id = id,
                        .liveEventId = id + 1000,
                        .endTimestamp = GameTime::UtcNowTimestamp() + Millis::Hour * 3 / 2,
                        .unlockLevel = 61,
                        .previewLevel = 59,
                        .teamRewards = {{50, {Reward::FromCoins(7)}}, {100, {Reward::FromCoins(7)}}, {200, {Reward::FromCoins(7)}}},
                        .individualRewards = {{1, Reward::FromCoins(4 * Prize)}, {3, Reward::FromCoins(Prize)}},
                        .points = points};
        for (int place = 1; place <= 20; ++place) {
            auto& user = yarn.users.emplace_back();
            user.userMsg.id = place == myPlace ? Me : 100 + place;
            user.points = 10'000 * std::max(0, 11 - place);  // so that won levels don't change the places
        }
        return yarn;
    }
    // Returns a Pillow Fight of ten teams, with the player's team at teamPlace. The player is second in this team.
    static TeamBattle Fight(int64_t id, int teamPlace = 2) {
        TeamBattle fight{.id = id,
                         .liveEventId = id + 1000,
                         .unlockLevel = 61,
                         .endTimestamp = GameTime::UtcNowTimestamp() + Millis::Hour * 3 / 2,
                         .teamRewards = {{1, Reward::FromCoins(4 * Prize)}, {3, Reward::FromCoins(Prize)}},
                         .individualRewards = {{1, Reward::FromCoins(10 * Prize)}, {2, Reward::FromCoins(8 * Prize)}}};
        for (int place = 1; place <= 10; ++place)
            fight.teams.push_back({GuildInfo{.id = place == teamPlace ? 7 : 100 + place, .name = "Foxes"}, 100 - place});
        fight.users = Yarn(id).users;  // the same team as in the event Team Yarn, with the player in second place
        return fight;
    }
    template <class Event>
    static Event Over(Event event) {
        event.endTimestamp = GameTime::UtcNowTimestamp() - 1000;
        return event;
    }
    static void Receive(const KittyEvent& news) {
        auto members = Json::Object();
        members.Set("kittyEvent", Json::Parse(ToJson(news)));
        KittyEventModel::Instance().OnSyncResponse({std::move(members)});
    }
    static void Receive(const TeamBattle& news) {
        auto members = Json::Object();
        members.Set("teamBattle", Json::Parse(ToJson(news)));
        TeamBattleModel::Instance().OnSyncResponse({std::move(members)});
    }
    template <class T>
    static Ref<T> Popup() {
        return PopupManager::Instance().GetPopup<T>();
    }
    // Opens the leaderboard, and waits for its rows.
    template <class Board>
    Ref<Board> Open() {
        auto board = Board::Show();
        WaitFor([&] { return !board || !board->usersList->Items().empty(); });
        Wait(1.5f);
        return board;
    }
    // Describes the icon at home: "chalk" if it is the chalk drawing of an event that hasn't begun, its time, "!" for a badge, and the
    // place. For example "Open, !".
    template <class Icon>
    std::string LookOf() {
        auto icons = Main().homeScreen->icons->FindAll<Icon>();
        if (icons.empty())
            return "";
        auto& icon = *icons.front();
        auto badge = icon.Object().FindDescendant("Badge");
        return Compose(icon.chalk->IsActive() ? "chalk, " : "", icon.timerLabel->text, badge && badge->IsActive() ? ", !" : "",
                       icon.positionHolder->IsActive() ? Compose(", place ", icon.positionLabel->text) : "");
    }

    KittyEventModel& yarn = KittyEventModel::Instance();
    TeamBattleModel& fight = TeamBattleModel::Instance();
};
}  // namespace

TEST(KittyEvent, IconShowsTimeAndChestsToOpen) {
    TeamEventPlayer player;
    auto announced = TeamEventPlayer::Yarn(0);
    announced.unlockLevel = 102, announced.previewLevel = 100;
    struct Case {
        KittyEvent news;
        const char* look;
    };
    for (auto& [news, look] : {Case{announced, "chalk, Level 103"},
                               {TeamEventPlayer::Yarn(0), "1h 29m"},
                               {TeamEventPlayer::Yarn(7, 2, 40), "1h 29m"},
                               {TeamEventPlayer::Yarn(7, 2, 50), "Open, !"},
                               {TeamEventPlayer::Yarn(7, 12, 50), "1h 29m"},
                               {TeamEventPlayer::Over(TeamEventPlayer::Yarn(8, 2, 40)), "Finished"},
                               {TeamEventPlayer::Over(TeamEventPlayer::Yarn(0)), ""}}) {
        TeamEventPlayer::Receive(news);
        player.ComeHome({});
        EXPECT_EQ(player.LookOf<KittyEventBtnController>(), look);
    }
}

TEST(KittyEvent, LeadsPlayersWithoutTeamToTeamPage) {
    for (bool hasTeam : {true, false}) {
        TeamEventPlayer player;
        TeamEventPlayer::Enter(hasTeam ? 7 : 0);
        TeamEventPlayer::Receive(TeamEventPlayer::Yarn(0));
        player.ComeHome({});
        player.WaitFor([] { return !!TeamEventPlayer::Popup<PlayKittyEventPopup>(); });  // opens by itself
        auto popup = TeamEventPlayer::Popup<PlayKittyEventPopup>();
        EXPECT_EQ(popup->lblPlay->term, hasTeam ? "KittyTeamEvent/team_event_play_btn" : "KittyTeamEvent/team_event_join_btn");
        player.Wait(1);
        player.Tap(popup->btnPlayImg->Object());
        player.Wait(1);
        EXPECT_EQ(!!TeamEventPlayer::Popup<StartLevelPopup>(), hasTeam);
        EXPECT_EQ(player.Main().IsHomeScreenSelected(), hasTeam);
        player.ComeHome({});
        player.Wait(3);
        EXPECT_FALSE(TeamEventPlayer::Popup<PlayKittyEventPopup>());
        EXPECT_EQ(errors, "");
    }
}

// The list also has a row without a place, which asks team mates for help.
TEST(KittyEvent, LeaderboardRanksHelpersAndAsksOtherMembers) {
    struct Case {
        int place, row;
        const char* gift;
    };
    for (auto [place, row, gift] : {Case{1, 0, "gift"}, {4, 3, ""}, {11, 11, ""}}) {
        SCOPED_TRACE(place);
        TeamEventPlayer player;
        TeamEventPlayer::Receive(TeamEventPlayer::Yarn(7, place));
        auto board = player.Open<KittyEventLeaderboardPopup>();
        ASSERT_EQ(board->usersList->Items().size(), 21u);
        auto& bottom = static_cast<TeamMemberRenderer&>(*board->pinnedRow->bottom);
        EXPECT_EQ(bottom.Object().IsActive(), place > 4) << place;
        board->usersList->ShowItem(row);
        player.Step();
        EXPECT_FALSE(bottom.Object().IsActive());
        auto shown = board->usersList->RowOf(row)->Object().Get<TeamMemberRenderer>();
        EXPECT_TRUE(shown->currentUserSprite->IsActive());
        EXPECT_EQ(shown->positionLabel->text, std::to_string(place));
        EXPECT_EQ(shown->prize->Object().IsActive() ? "gift" : "", std::string(gift));
        board->Close();
    }
    TeamEventPlayer player;
    auto diligent = TeamEventPlayer::Yarn(7);
    diligent.users.resize(10);
    TeamEventPlayer::Receive(diligent);
    EXPECT_EQ(player.Open<KittyEventLeaderboardPopup>()->usersList->Items().size(), 10u);
}

TEST(KittyEvent, ShowsStateOfEachChest) {
    TeamEventPlayer player;
    struct Case {
        int place;
        std::vector<int32_t> claimed;
        const char *looks, *answer;
    };
    for (auto& [place, claimed, looks, answer] : {Case{2, {0}, "emptied, Open, 200", "KittyTeamEvent/team_reward_claimed_tooltip"},
                                                  {12, {}, "50, 100, 200", "KittyTeamEvent/contribution_needed_tooltip"}}) {
        auto news = TeamEventPlayer::Yarn(7 + place, place);
        news.claimedRewards = claimed;
        TeamEventPlayer::Receive(news);
        auto board = player.Open<KittyEventLeaderboardPopup>();
        std::string seen;
        for (auto& chest : board->teamRewardRenderers)
            seen += Compose(seen.empty() ? "" : ", ", chest->checkImage->IsActive() ? "emptied" : "",
                            chest->btnOpen->IsActive() ? "Open" : "", chest->pointsHolder->IsActive() ? chest->pointsLabel->text : "");
        EXPECT_EQ(seen, looks);
        player.Tap(board->teamRewardRenderers[0]->Object());
        EXPECT_EQ(player.world.PersistentRoot().FindAllInSubtree<Toast>().at(0)->text->ShownText(), Words::Translate(answer));
        board->Close();
        player.Wait(3);
    }
}

TEST(KittyEvent, ShowsGiftsOfChestAfterLeaderboardWasClosed) {
    TeamPagePlayer player;
    auto& yarn = KittyEventModel::Instance();
    TeamEventPlayer::Enter(7);
    auto news = TeamEventPlayer::Yarn(7);
    news.users[1].userMsg.id = UserModel::UserId();
    TeamEventPlayer::Receive(news);
    player.server.AddTrouble({.path = "/kitty_event/fetch", .times = -1, .body = "{}"});
    player.ComeHome({});
    player.WaitUntilIdle();
    auto board = KittyEventLeaderboardPopup::Show();
    player.Wait(2);
    for (int taps = 0; taps < 2; ++taps)
        EXPECT_EQ(player.TapOnFullDisk("Open"), Words::Translate("trouble_no_room"));
    player.server.AddTrouble({.path = "/kitty_event/claim_reward", .times = 2, .isLost = true});
    player.TapOn("Open");
    player.WaitForServer([&] { return !yarn.IsOpening(0); });
    EXPECT_EQ(player.ShownToast(), Words::Translate("trouble_no_answer"));
    player.server.AddTrouble({.path = "/kitty_event/claim_reward", .delay = 5, .body = R"({"success": true})"});
    player.Wait(1);
    player.TapOn("Open");
    EXPECT_TRUE(yarn.IsOpening(0));
    board->Close();
    player.Wait(2);
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    player.WaitFor<RewardsPopup>().Close();
    player.Wait(2);
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    EXPECT_TRUE(yarn.IsClaimedTeamReward(0));
}

// Both events begin, end and disappear with the team, while the player taps everything that belongs to them.
TEST(TeamEvents, PayEachPrizeOnceWithRandomTaps) {
    TeamEventPlayer player;
    auto& random = player.random;
    KittyEvent yarn;
    TeamBattle fight;
    std::set<int64_t> collected;
    int64_t due = 0, before = WalletModel::Instance().Coins() / Prize;
    struct Witness : RoutineOwner {
    } witness;
    player.yarn.EventFinished.Subscribe(witness, [&] {
        EXPECT_TRUE(collected.insert(yarn.id).second);
        auto me = std::find_if(yarn.users.begin(), yarn.users.end(), [](auto& user) { return user.userMsg.id == Me; }) - yarn.users.begin();
        due += me == 0 ? 4 : me < 3 ? 1 : 0;
    });
    player.fight.EventFinished.Subscribe(witness, [&] {
        EXPECT_TRUE(collected.insert(-fight.id).second);
        auto mine =
            std::find_if(fight.teams.begin(), fight.teams.end(), [](auto& team) { return team.guildInfo.id == 7; }) - fight.teams.begin();
        due += 8 + (mine == 0 ? 4 : mine < 3 ? 1 : 0);
    });
    const char* buttons[] = {"KittyEvent", "TeamBattle", "TeamsTab", "MyTeamTab", "Info", "CloseButton",
                             "Play",       "Claim",      "Prize",    "Chest1",    "Open", "Chest3"};
    for (int i = 1; i <= 200; ++i) {
        switch (random.Range(0, 20)) {
        case 0:
        case 1:
            TeamEventPlayer::Receive(yarn = TeamEventPlayer::Yarn(random.Range(0, 3) ? i : 0, random.Range(0, 14), random.Range(0, 250)));
            break;
        case 2:
        case 3: TeamEventPlayer::Receive(yarn = TeamEventPlayer::Over(yarn)); break;
        case 4:
            TeamEventPlayer::Enter(random.Range(0, 2) * 7);
            UserModel::Instance().GuildChanged.Raise();
            break;
        case 5: player.ComeHome(Played(random.Range(0, 2))); break;
        case 8: TeamEventPlayer::Receive(fight = TeamEventPlayer::Fight(random.Range(0, 3) ? i : 0, random.Range(1, 11))); break;
        case 9: TeamEventPlayer::Receive(fight = TeamEventPlayer::Over(fight)); break;
        case 6:
        case 7: player.ClosePopup(); break;
        default:
            if (auto button = player.FindShown(buttons[random.Range(0, std::size(buttons))]))
                player.Tap(*button);
        }
        if (!MainScreenController::Instance)
            player.ComeHome({});  // a tap on Play has begun a level
        player.Wait(static_cast<float>(random.Range(0, 12)) * 0.1f);
    }
    TeamEventPlayer::Enter(7);
    TeamEventPlayer::Receive(TeamEventPlayer::Over(TeamEventPlayer::Fight(0)));  // the event is over, and the player hasn't joined
    TeamEventPlayer::Receive(yarn = TeamEventPlayer::Over(TeamEventPlayer::Yarn(1000, 1)));
    player.ComeHome({});
    player.WaitFor([&] { return player.FindShown("Claim") && player.FindShown("Claim")->IsActive(); });
    player.WaitUntilIdle();
    EXPECT_TRUE(collected.count(1000));
    player.ExpectHome();
    EXPECT_EQ(WalletModel::Instance().Coins() / Prize - before, due);
}

TEST(TeamBattle, LeaderboardShowsAllTeamsAndOwnMembers) {
    for (int place : {2, 9}) {
        TeamEventPlayer player;
        TeamEventPlayer::Receive(TeamEventPlayer::Fight(7, place));
        player.ComeHome({});
        EXPECT_EQ(player.LookOf<TeamBattleIconViewController>(), Compose("1h 29m, place ", place));
        auto board = player.Open<TeamBattleLeaderboardPopup>();
        auto& pinned = board->pinnedRow->bottom->Object();
        EXPECT_EQ(pinned.IsActive(), place == 9);
        auto own = board->usersList->RowOf(1)->Object().Get<TeamBattleTeamRenderer>();
        EXPECT_EQ(own->mineGuild->IsActive(), place == 2);
        EXPECT_TRUE(own->prize->Object().IsActive());
        player.Tap(board->myTeamsTab->Object());
        player.Step();
        EXPECT_EQ(board->usersList->Items().size(), 21u);
        EXPECT_FALSE(pinned.IsActive());
        EXPECT_TRUE(board->usersList->RowOf(1)->Object().Get<TeamMemberRenderer>()->currentUserSprite->IsActive());
        player.Tap(board->teamsTab->Object());
        player.Step();
        EXPECT_EQ(board->usersList->Items().size(), 10u);
        EXPECT_EQ(errors, "");
    }
}

TEST(TeamBattle, PaysPrizesOfTeamAndPlayerAtItsEnd) {
    struct Case {
        int place;
        const char *number, *title;
        int64_t prizes;
    };
    for (auto [place, number, title, prizes] :
         {Case{1, "#1", "btn_claim_title", 12}, {3, "#3", "btn_claim_title", 9}, {4, "#4", "btn_continue", 8}}) {
        SCOPED_TRACE(place);
        TeamEventPlayer player;
        int64_t coins = WalletModel::Instance().Coins();
        TeamEventPlayer::Receive(TeamEventPlayer::Over(TeamEventPlayer::Fight(20 + place, place)));
        player.ComeHome({});
        player.WaitFor([] { return !!TeamEventPlayer::Popup<TeamBattleLeaderboardPopup>(); });  // opens by itself
        auto board = TeamEventPlayer::Popup<TeamBattleLeaderboardPopup>();
        player.WaitFor([&] { return board->claimButtonHolder->IsActive(); });
        EXPECT_EQ(board->positionHeaderLabel->text, number);
        EXPECT_EQ(board->claimButtonTitle->term, title);
        EXPECT_EQ(board->emptyReward->IsActive(), place > 3);
        player.Wait(1.5f);
        player.Tap(board->myTeamsTab->Object());
        auto button = board->claimButtonHolder->WorldRect().Centre();
        for (int taps = 0; taps < 2; ++taps)
            Input::Tap(button);
        EXPECT_EQ(WalletModel::Instance().Coins() - coins, prizes * Prize);
        player.WaitUntilIdle();
        EXPECT_EQ(player.LookOf<TeamBattleIconViewController>(), "");
        EXPECT_EQ(errors, "");
    }
}
