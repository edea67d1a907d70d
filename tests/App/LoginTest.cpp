#include "App/Device.h"
#include "Model/Login/LoginInfoCache.h"
#include "Model/Notifications/RemoteNotificationModel.h"
#include "Model/User/UserModel.h"
#include "SmallDisk.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Words.h"

namespace {
// How far the player has come is counted in badges.
class Logins : public Device {
protected:
    void WinBadges(int count) {
        for (int i = 0; i < count; ++i)
            user.UnlockBadge(user.TotalUnlockedBadges() + 1);
        world.Step(0.01f);
    }
    int BadgesAtServer(int64_t id) {
        Database database(folder + "/players.sqlite");
        auto data = Json::Parse(database.AskOne("SELECT data FROM players WHERE id = ?", {id})["data"].AsText());
        UserData document;
        FromJson(data, document);
        return static_cast<int>(document.UserInfo.BadgeIds.size());
    }
    // The player looks elsewhere for a moment, so that everything is saved and sent.
    void Leave() {
        world.onToBackground.Raise();
        Http::Finish(5);
        world.onFromBackground.Raise();
    }

    UserModel& user = UserModel::Instance();
};
}  // namespace

TEST_F(Logins, ANewPlayerIsKnownFromThenOn) {
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(user.UserId(), 1);
    EXPECT_TRUE(user.IsFirstSession);
    WinBadges(3);
    Leave();
    EXPECT_EQ(BadgesAtServer(1), 3);
    WinBadges(1);
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(user.UserId(), 1);
    EXPECT_FALSE(user.IsFirstSession);
    EXPECT_EQ(user.TotalUnlockedBadges(), 4);
    EXPECT_EQ(BadgesAtServer(1), 3);
    WinBadges(1);
    WinBadges(1);
    EXPECT_TRUE(StepUntil([&] { return BadgesAtServer(1) == 5; }));  // the first save of a run goes out at once
    Leave();
    EXPECT_EQ(BadgesAtServer(1), 6);
}

TEST_F(Logins, AnotherLoginLosesNothingOfTheLastFrame) {
    ASSERT_TRUE(LogIn());
    user.UnlockBadge(1);
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(user.TotalUnlockedBadges(), 1);
}

TEST_F(Logins, PlaysOnWithoutTheServer) {
    server->Expect({.times = -1, .status = 503});
    auto login = MainThreadUtil::Run(UserStateModel::Instance().TryLogin());
    for (int i = 0; i < 100; ++i) {
        world.Step(0.1f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(login.IsRunning());  // a new player needs it
    server->ExpectNoTrouble();
    ASSERT_TRUE(StepUntil([&] { return !login.IsRunning(); }, 0.1f));
    WinBadges(2);
    Leave();

    server->Expect({.times = -1, .status = 503});
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(user.UserId(), 1);
    EXPECT_EQ(user.TotalUnlockedBadges(), 2);
    WinBadges(1);
    server->ExpectNoTrouble();
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(user.TotalUnlockedBadges(), 3);
}

// The id survived, the document didn't: the real one is at the server, and nothing may be written over it meanwhile.
TEST_F(Logins, ALostDocumentComesBackFromTheServer) {
    ASSERT_TRUE(LogIn());
    WinBadges(5);
    Leave();
    SwitchOff();
    SaveGameFile::Delete();
    Preferences::DeleteKey(SaveGameManager::SaveGameKey);

    server->Expect({.times = -1, .status = 503});
    auto login = MainThreadUtil::Run(UserStateModel::Instance().TryLogin());
    for (int i = 0; i < 100; ++i) {
        world.Step(0.1f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(login.IsRunning());
    login.Stop();
    SwitchOff();
    EXPECT_FALSE(Preferences::HasKey(SaveGameManager::SaveGameKey));
    server->ExpectNoTrouble();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(user.TotalUnlockedBadges(), 5);
    EXPECT_EQ(BadgesAtServer(1), 5);
}

TEST_F(Logins, AnotherAccountTakesNothingOfTheOld) {
    ASSERT_TRUE(LogIn());
    WinBadges(1);
    WinBadges(1);
    Leave();
    Use("phone");
    ASSERT_TRUE(StartAgain());
    ASSERT_EQ(user.UserId(), 2);
    WinBadges(4);
    WinBadges(1);  // held back: the server has four
    UserModel::SwitchAccount(1);
    world.Step(0.01f);
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(user.UserId(), 1);
    EXPECT_EQ(user.TotalUnlockedBadges(), 2);
    Leave();
    EXPECT_EQ(BadgesAtServer(1), 2);
    EXPECT_EQ(BadgesAtServer(2), 5);
}

TEST_F(Logins, ASignInLeadsBackToItsFirstPlayer) {
    auto signIn = [&] {
        SignInResult result;
        auto routine = user.StartRoutine([&]() -> Routine { result = co_await user.LoginToGoogle("anna"); });
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }, 0.1f));
        return result;
    };
    ASSERT_TRUE(LogIn());
    server->Expect({.path = "/user/google/sign", .times = -1, .status = 503});
    EXPECT_EQ(signIn().status, SignInStatus::Failed);
    EXPECT_FALSE(user.HasGoogleId());
    server->ExpectNoTrouble();
    EXPECT_EQ(signIn().status, SignInStatus::Linked);
    EXPECT_TRUE(user.HasGoogleId());

    Use("phone");
    ASSERT_TRUE(StartAgain());
    auto result = signIn();
    EXPECT_EQ(result.status, SignInStatus::OtherAccount);
    EXPECT_EQ(result.oldUserId, 1);
    EXPECT_FALSE(user.HasGoogleId());
}

TEST_F(Logins, ANewNameIsKeptWithoutTheServer) {
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(user.Me.username, "Player1");
    user.UpdateUsername("Anna");
    Leave();
    for (bool isServerThere : {false, true}) {
        if (isServerThere)
            server->ExpectNoTrouble();
        else
            server->Expect({.times = -1, .status = 503});
        ASSERT_TRUE(StartAgain());
        EXPECT_EQ(user.Me.username, "Anna");
        EXPECT_EQ(UserStateModel::Instance().Data->UserInfo.Username, "Anna");
    }
}

// The second attempt of an older upload must not undo a newer one.
TEST_F(Logins, TheServerKeepsTheNewestDocument) {
    ASSERT_TRUE(LogIn());
    server->Expect({.path = "/user/update_data", .delay = 0.2, .status = 503});
    WinBadges(1);
    EXPECT_FALSE(StepUntil([&] { return BadgesAtServer(1) == 1; }, 0.01f, 20));
    WinBadges(1);
    world.onToBackground.Raise();
    EXPECT_TRUE(StepUntil([&] { return BadgesAtServer(1) == 2; }));
    EXPECT_FALSE(StepUntil([&] { return BadgesAtServer(1) != 2; }, 0.01f, 200));
}

TEST_F(Logins, ThePushTokenFollowsTheLoginAfterAMoment) {
    struct Messaging : IPushMessaging {
        std::string CurrentToken() override { return {}; }
        void SubscribeToTopic(const std::string& topic) override { topics.push_back(topic); }
        std::vector<std::string> topics;
    };
    auto made = std::make_unique<Messaging>();
    auto& messaging = *made;
    auto& model = RemoteNotificationModel::Instance();
    model.OnFirebaseInitialized(std::move(made));
    messaging.TokenReceived.Raise("old");
    messaging.TokenReceived.Raise("new");
    EXPECT_EQ(messaging.topics.back(), "all_" + Words::Language());

    ASSERT_TRUE(LogIn(0.001f));
    auto token = [&] {
        auto text = Database(folder + "/players.sqlite").AskOne("SELECT pushToken FROM players WHERE id = 1", {})["pushToken"];
        return text.IsText() ? text.AsText() : "";
    };
    EXPECT_EQ(token(), "");
    DeviceClock::SetAhead(2000);
    EXPECT_TRUE(StepUntil([&] { return token() == "new"; }));
    DeviceClock::SetAhead(0);
}

TEST_F(Logins, ADamagedSaveGivesWayToASoundOne) {
    auto text = [](int badges, bool isSound) {
        std::string ids;
        for (int i = 0; i < badges; ++i)
            ids += (i ? "," : "") + std::to_string(i + 1);
        auto sealed = SaveGameFile::Seal("{\"Timestamp\":1,\"Data\":{\"UserInfo\":{\"BadgeIds\":[" + ids + "]}}}");
        if (!isSound)
            sealed.back() = sealed.back() == '1' ? '2' : '1';
        return sealed;
    };
    struct Case {
        const char* what;
        std::string inStore, inFile, inPreviousFile;
        int badges;  // below 0: none could be read
    };
    for (auto& [what, inStore, inFile, inPreviousFile, badges] : {
             Case{"all well", text(3, true), text(2, true), text(1, true), 3},
             {"cut off", text(3, true).substr(0, 50), text(2, true), text(1, true), 2},
             {"a bit has changed", text(3, false), text(2, true), text(1, true), 2},
             {"only the oldest is sound", text(3, false), "", text(1, true), 1},
             {"the only one that can be read", text(3, false), "{", "", 3},
             {"no document in the envelope", "{\"Timestamp\":1}", text(2, true), "", 2},
             {"too deep", std::string(100'000, '['), "", "", -1},
             {"from before there were seals", "{\"Data\":{\"UserInfo\":{\"BadgeIds\":[7]}}}", "", "", 1},
         }) {
        Preferences::SetString(SaveGameManager::SaveGameKey, inStore);
        FileUtils::WriteToFile(FileUtils::DataFolder(), SaveGameFile::Name, inFile);
        FileUtils::WriteToFile(FileUtils::DataFolder(), SaveGameFile::PreviousName, inPreviousFile);
        auto document = SaveGameManager::LoadData();
        EXPECT_EQ(document ? static_cast<int>(document->UserInfo.BadgeIds.size()) : -1, badges) << what;
    }
}

TEST_F(Logins, AFullDiskKeepsTheOldSave) {
    ASSERT_TRUE(LogIn());
    WinBadges(3);
    SwitchOff();
    ASSERT_TRUE(LogIn());
    {
        SmallDisk full(FileUtils::DataFolder());
        WinBadges(2);
        EXPECT_FALSE(Preferences::Flush());
        SaveGameFile::Flush();
    }
    auto document = FileUtils::ReadFromFile(SaveGameFile::Name);
    ASSERT_TRUE(document);
    EXPECT_TRUE(SaveGameFile::IsSound(*document));
    ASSERT_TRUE(StartAgain());  // there is room again, and what waited is written
    EXPECT_EQ(user.TotalUnlockedBadges(), 5);
}
