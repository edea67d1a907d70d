#include "App/PlayersDevice.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Input/Input.h"
#include "Engine/Sound/Sound.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/User/UserModel.h"
#include "Records/Rewards/Reward.h"
#include "Records/Rewards/RewardSource.h"
#include "Server/Population.h"
#include "Settings/VisualSettings.h"
#include "Utility/Random/Random.h"
#include "Utility/Resources.h"
#include "Utility/Time/DeviceClock.h"
#include "View/Common/Toast.h"
#include "View/Popup/AlertPopup.h"
#include "View/Tooltips/TooltipPopup.h"
#include "View/User/EditProfilePopup.h"
#include "View/User/EquipUserBadgePopup.h"
#include "View/User/ProfileChoices.h"
#include "View/User/UserProfilePopup.h"

namespace {
constexpr int32_t LanternOfTheAlbum = 1, Teapot = 2, Fish = 4, FromANewerGame = 99;

class Profiles : public PlayersDevice {
protected:
    Profiles() {
        Sound::UseNoDevice();
        SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");
        world.SetScreenSize({1080, 1920});
        EXPECT_TRUE(LogIn());
        errors.clear();
        SetLogListener([](LogLevel level, std::string_view text) {
            // Some tests let requests fail on purpose. The game then logs that it sends them again.
            if (level == LogLevel::Error && text.find("retry") == std::string_view::npos)
                errors += Compose(text, "\n");
        });
        for (int32_t patch : {Teapot, Fish, FromANewerGame})
            Reward{RewardType::UserBadge, patch, 0, {}}.Assign(RewardSource::Debug);
        picture = SceneObject::FromTemplate("UI/Common/UserPicture", world.SceneRoot())->Get<UserProfileComponent>();
        picture->SetUser(user.Me);
        RunForAWhile();
    }
    ~Profiles() {
        PopupManager::Instance().RemoveAllPopups();
        SetLogListener(nullptr);
    }

    void RunForAWhile(float seconds = 0.6f) {
        for (float time = 0; time < seconds; time += 0.05f)
            world.Step(0.05f);
    }
    void Tap(SceneObject& object) {
        Input::Tap(object.WorldRect().Centre());
        RunForAWhile();
    }
    template <class T>
    Ref<T> Open() {
        return PopupManager::Instance().GetPopup<T>();
    }
    // Opens a profile, and waits until it is loaded, or closed because the player doesn't exist.
    Ref<UserProfilePopup> Visit(int64_t userId) {
        auto popup = UserProfilePopup::Show(userId);
        world.Step(0.01f);
        EXPECT_TRUE(StepUntil([&] { return !popup || popup->mainContent->IsActive(); }));
        RunForAWhile();
        return popup;
    }
    template <class T>
    T& Choice(int64_t id) {
        for (auto& choice : Open<EditProfilePopup>()->Object().FindAllInSubtree<T>())
            if (choice->ImageId() == id)
                return *choice;
        throw std::runtime_error(Compose("there is no ", id, " to choose"));
    }
    static std::string LookOf(const User& shown) { return Compose(shown.imgId, " ", shown.frameId, " ", shown.badgeId); }
    static std::string LookOf(const UserProfileComponent& shown) {
        return Compose(shown.imgProfile->spriteName, " ", shown.imgFrame->spriteName, " ",
                       shown.imgBadge->Object().IsActive() ? shown.imgBadge->spriteName : "");
    }
    // Returns the player's picture, frame and badge as other players see them.
    std::string LookOnServer() {
        auto profile = Wait(user.GetFullProfile(UserModel::UserId()));
        return profile ? LookOf(profile->user) : "";
    }

    static inline std::string errors;
    UserModel& user = UserModel::Instance();
    Ref<UserProfileComponent> picture;  // the player's own picture, as home shows it
};
}  // namespace

TEST_F(Profiles, OnlyOwnProfileCanBeEdited) {
    auto now = DeviceClock::UtcNow();
    auto other = Population::Instance().FindPlayersNearLevel(200, 1, 1, now).at(0);
    auto popup = Visit(other);
    ASSERT_TRUE(popup);
    auto expected = Population::Instance().FindProfile(other, now);
    EXPECT_EQ(popup->usernameViewController->usernameLabel->ShownText(), std::string(expected->user.username));
    EXPECT_EQ(popup->lblLevel->text, std::to_string(expected->userJourneyLevel));
    Tap(popup->userProfileComponent->Object());
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 1);
    EXPECT_FALSE(popup->btnEdit->IsActive());

    auto again = Visit(other);
    EXPECT_FALSE(popup) << "the first profile of this player must have closed";
    again->Close();

    Tap(picture->Object());
    ASSERT_TRUE(StepUntil([&] { return Open<UserProfilePopup>() && Open<UserProfilePopup>()->btnEdit->IsActive(); }));
    RunForAWhile();
    EXPECT_FALSE(Open<UserProfilePopup>()->guildHolder->IsActive() || Open<UserProfilePopup>()->gardenLeagueHolder->IsActive());
    Tap(Open<UserProfilePopup>()->userProfileComponent->Object());
    EXPECT_TRUE(Open<EditProfilePopup>());
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 2);
}

TEST_F(Profiles, ProfileClosesWithoutUserButAcceptsMissingValues) {
    auto me = UserModel::UserId();
    server->AddTrouble({.path = "/user/get_full", .times = -1, .status = 503});
    EXPECT_FALSE(Visit(me));
    EXPECT_FALSE(world.PersistentRoot().FindAllInSubtree<Toast>().empty()) << "a toast must say why";
    server->ClearTroubles();
    EXPECT_FALSE(Visit(4711));
    struct Case {
        const char* changes;
        bool isShown;
    };
    for (auto [changes, isShown] : {Case{R"({"user": null})", false}, Case{R"({"user": {"id": 12}})", false},
                                    Case{R"({"stats": null, "registrationTimestamp": null, "gardenLeagueUser": null})", true},
                                    Case{R"({"user": {"username": "<size=900>", "imgId": 77, "frameId": 99, "badgeId": 99}})", true}}) {
        server->AddTrouble({.path = "/user/get_full", .changes = Json::Parse(changes)});
        auto popup = Visit(me);
        EXPECT_EQ(!!popup, isShown) << changes;
        if (popup)
            popup->Close();
    }
    EXPECT_EQ(errors, "");
}

TEST_F(Profiles, BadgeChangesAtOnceButPictureAndFrameWhenSaved) {
    EditProfilePopup::Show();
    RunForAWhile();
    auto& editor = *Open<EditProfilePopup>();
    EXPECT_FALSE(user.HasMissingViewedBadges()) << "new patches are shown first";
    EXPECT_EQ(editor.Object().FindAllInSubtree<ChoseProfileBadgeRenderer>().size(), 3u);
    EXPECT_FALSE(editor.btnSave->interactable);
    Tap(Choice<ChoseProfileBadgeRenderer>(LanternOfTheAlbum).Object());
    Tap(Open<EquipUserBadgePopup>()->btnEquip->Object());
    EXPECT_EQ(user.Me.badgeId, 0);
    Open<EquipUserBadgePopup>()->Close();

    Tap(editor.avatarTab->Object());
    Tap(Choice<ChoseProfilePicRenderer>(7).Object());
    Tap(editor.frameTab->Object());
    Tap(Choice<ChoseProfileFrameRenderer>(VisualSettings::VipFrameId).Object());
    EXPECT_EQ(TooltipOverlay::Instance().Object().ChildCount(), 1) << "says where it comes from";
    Tap(Choice<ChoseProfileFrameRenderer>(3).Object());
    Tap(editor.badgeTab->Object());
    Tap(Choice<ChoseProfileBadgeRenderer>(Fish).Object());
    Tap(Open<EquipUserBadgePopup>()->btnEquip->Object());
    EXPECT_EQ(LookOf(*editor.userProfile), "profile_7 user_frame_3 user_badge_4");
    EXPECT_EQ(LookOf(*picture), "profile_-1 user_frame_1 user_badge_4");

    editor.Close();
    RunForAWhile();
    Tap(Open<AlertPopup>()->confirmButton->Object());
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    EXPECT_EQ(LookOf(*picture), "profile_7 user_frame_3 user_badge_4");
    EXPECT_TRUE(StepUntil([&] { return LookOnServer() == "7 3 4"; }, 0.01f, 50));

    EditProfilePopup::Show();
    RunForAWhile();
    Tap(Choice<ChoseProfilePicRenderer>(5).Object());
    EXPECT_TRUE(Open<EditProfilePopup>()->btnSave->interactable);
    Tap(Choice<ChoseProfilePicRenderer>(7).Object());
    EXPECT_FALSE(Open<EditProfilePopup>()->btnSave->interactable);
    Tap(Choice<ChoseProfilePicRenderer>(5).Object());
    Open<EditProfilePopup>()->Close();
    RunForAWhile();
    Tap(Open<AlertPopup>()->cancelButton->Object());
    server->AddTrouble({.path = "/user/update_profile", .times = -1, .isLost = true});
    EquipUserBadgePopup::Show(Fish);
    RunForAWhile();
    Tap(Open<EquipUserBadgePopup>()->btnEquip->Object());
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(LookOf(user.Me), "7 3 0");
    server->ClearTroubles();
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(StepUntil([&] { return LookOnServer() == "7 3 0"; }, 0.01f, 50));
}

// At first, a friend's server, which may be slow, doesn't know the player's picture, frame and badge. Later it knows old ones. After an
// evening there, the player's own server has old ones, too.
TEST_F(Profiles, AreTheSameOnAllServers) {
    auto goTo = [&](const std::string& place, double delay) {
        SwitchOff();
        server.emplace(GameServer::Options{folder + place});
        server->AddTrouble({.path = "/login", .delay = delay});
        ASSERT_TRUE(LogIn());
    };
    int picture = 0;
    for (double delay : {0.0, 9.0})
        for (auto* place : {"/friend", "", "/friend"}) {
            user.UpdateUserProfile(++picture, 3, Fish);
            user.UpdateUsername(Compose("Anna ", picture));
            RunForAWhile();
            goTo(place, delay);
            auto look = Compose(picture, " 3 4");
            EXPECT_TRUE(StepUntil([&] { return LookOnServer() == look; }, 0.1f, 50)) << place << " after " << delay;
            EXPECT_EQ(LookOf(user.Me), look);
            EXPECT_EQ(Wait(user.GetFullProfile(UserModel::UserId()))->user.username, Compose("Anna ", picture));
            EXPECT_EQ(user.Me.username, Compose("Anna ", picture));
        }
}

// Answers come late or never, while the player taps rows, tabs, profiles and badges.
TEST_F(Profiles, LastSavedProfileIsKeptAfterRandomTaps) {
    FreeRandom random;
    auto page = SceneObject::FromTemplate("UI/LeaderboardShow", world.SceneRoot());  // its first row is the player
    User::Own = &user.Me;
    for (auto* path : {"/user/get_full", "/user/update_profile", "/guilds/get_full_info"})
        server->AddTrouble({.path = path, .times = -1, .delay = 0.3});
    auto tapAnything = [&] {
        for (auto* root : {&TooltipOverlay::Instance().Object(), &PopupManager::Instance().Object(), &*page})
            if (auto buttons = root->FindAllInSubtree<Button>(); !buttons.empty() && random.Range(0, 6) > 0)
                return Input::Tap(random.Pick(buttons)->Object().WorldRect().Centre());
    };
    for (int i = 0; i < 400; ++i) {
        if (random.Range(0, 40) == 0)
            UserProfilePopup::Show(UserModel::UserId());
        if (random.Range(0, 60) == 0)
            server->AddTrouble({.path = "/user/get_full", .isLost = true});
        tapAnything();
        world.Step(0.01f * static_cast<float>(random.Range(1, 30)));
    }
    server->ClearTroubles();
    StepUntil([] { return false; }, 0.02f, 100);
    PopupManager::Instance().RemoveAllPopups();
    StepUntil([] { return false; }, 0.02f, 100);
    EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    EXPECT_EQ(errors, "");

    auto fresh = SceneObject::FromTemplate("UI/Common/UserPicture", world.SceneRoot())->Get<UserProfileComponent>();
    fresh->SetUser(user.Me);
    EXPECT_EQ(LookOf(*picture), LookOf(*fresh));
    EXPECT_TRUE(StepUntil([&] { return LookOnServer() == LookOf(user.Me); }, 0.01f, 50));
}
