#include "App/PlayersDevice.h"
#include "Engine/Sound/Sound.h"
#include "Server/HttpServer.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "View/Account/FacebookSignIn.h"
#include "View/Popup/AlertPopup.h"
#include "View/StartUp/LoginController.h"
#include "View/User/EditProfilePopup.h"
#include "View/User/ProfileChoices.h"

namespace {
// Logs in the user whose id is `userId`. An empty id means that the player has closed the dialog.
struct ScriptedFacebook : IFacebook {
    void LogAppEvent(std::string_view name, double value, const AnalyticsParams& params) override {
        events += std::string(name) + " " + std::to_string(static_cast<int>(value));
        for (auto& [key, text] : params)
            if (key == "userLevel")
                events += " level " + std::to_string(text.AsInteger());
        events += "\n";
    }
    void LogPurchase(double, std::string_view, const AnalyticsParams&) override {}
    void LogIn(std::string_view, Callback<const AccountLogin&> then) override { then({userId, userId.empty() ? "closed" : ""}); }
    std::string GraphAddress() override { return address; }

    static inline std::string userId, events, address;
};

// Serves the same picture for every user, larger than requested.
class PictureServer : public HttpServer {
public:
    explicit PictureServer(std::string png) : _png(std::move(png)) { Start(0); }
    ~PictureServer() { Stop(); }
    std::atomic<int> asked = 0;

private:
    OutgoingAnswer Answer(const IncomingRequest& request) override {
        ++asked;
        return {.status = request.path.find("/picture") == std::string::npos ? 404 : 200, .body = _png};
    }
    int64_t FindListener(const IncomingRequest&) override { return 0; }
    std::string _png;
};

class Facebook : public PlayersDevice {
protected:
    Facebook() : PlayersDevice(SocketMode::Real) {
        Sound::UseNoDevice();
        ScriptedFacebook::events.clear();
        FacebookManagerWrapper::Instance().OnInitialized(std::make_unique<ScriptedFacebook>());
    }
    ~Facebook() { FacebookManagerWrapper::Instance().OnInitialized(nullptr); }

    // Signs in, and returns all answers that were reported. There must be only one.
    std::vector<SignInStatus> SignIn(std::string userId) {
        ScriptedFacebook::userId = std::move(userId);
        struct Owner : Trackable {
            std::vector<SignInStatus> answers;
        } owner;
        FacebookSignIn::SignIn({owner, [&owner](SignInStatus status) { owner.answers.push_back(status); }});
        EXPECT_TRUE(StepUntil([&] { return !owner.answers.empty(); }));

        // A second answer would arrive now. Wait up to 10 seconds for open requests, and run 20 more frames.
        Http::Finish(10);
        StepUntil([] { return false; }, 0.01f, 20);
        return owner.answers;
    }
};
using Answers = std::vector<SignInStatus>;
}  // namespace

TEST_F(Facebook, SwitchesToLinkedPlayerOnSecondDevice) {
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(SignIn(""), Answers{SignInStatus::Failed});
    server->AddTrouble({.times = -1, .status = 503});
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::Failed});
    server->ClearTroubles();
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::Linked});

    SwitchOff();
    Use("second device");
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(UserModel::UserId(), 2);
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::OtherAccount});
    auto& popups = PopupManager::Instance();
    auto question = popups.GetPopup<AlertPopup>();
    ASSERT_TRUE(question);
    question->confirmButton->click.Raise();
    auto editor = EditProfilePopup::Show();  // the editor of the player who is about to be replaced
    EXPECT_TRUE(StepUntil([&] { return UserModel::UserId() == 1; }));
    EXPECT_TRUE(StepUntil([&] { return !world.SceneRoot().FindAllInSubtree<LoginController>().empty(); }));
    EXPECT_FALSE(editor);
}

TEST_F(Facebook, PhotoCanBeChosenOnlyWhenAccountIsLinked) {
    ASSERT_TRUE(LogIn());
    auto editor = EditProfilePopup::Show();
    world.Step(0.1f);
    auto photo = editor->Object().FindAllInSubtree<ChoseFacebookProfileRenderer>().at(0);
    auto tap = [&](const char* account) {
        ScriptedFacebook::userId = account;
        photo->Object().Get<Button>()->click.Raise();
        StepUntil([&] { return editor->btnSave->interactable; }, 0.01f, 100);
        return editor->btnSave->interactable;
    };
    EXPECT_FALSE(tap("")) << "closed the window";
    server->AddTrouble({.path = "/user/facebook/sign", .times = -1, .status = 503});
    EXPECT_FALSE(tap("70001"));
    server->ClearTroubles();
    EXPECT_TRUE(tap("70001"));
    editor->btnSave->click.Raise();
    EXPECT_EQ(UserModel::Instance().Me.imgId, 70001);
}

TEST_F(Facebook, ReportsWonLevelWithNewUserLevel) {
    AnalyticsTracker::Subject.userLevel = 8;
    FacebookManagerWrapper::Instance().OnLevelFinished(false, 7);
    FacebookManagerWrapper::Instance().OnLevelFinished(true, 7);
    EXPECT_EQ(ScriptedFacebook::events, "LevelFinished 7 level 8\n");
}

TEST_F(Facebook, CachesPicturesForFifteenDays) {
    std::filesystem::create_directories(FileUtils::DataFolder());
    Picture{256, 256, std::vector<uint8_t>(256 * 256 * 4, 200)}.Save(FileUtils::GetFilePath("fb_2_200_x_200.png"));
    auto png = *FileUtils::ReadFromFile("fb_2_200_x_200.png");
    FileUtils::WriteToFile(FileUtils::DataFolder(), "fb_3_200_x_200.png", png);
    std::filesystem::last_write_time(FileUtils::GetFilePath("fb_3_200_x_200.png"),
                                     std::filesystem::file_time_type::clock::now() - std::chrono::days(16));
    PictureServer pictures(png);
    ScriptedFacebook::address = "http://127.0.0.1:" + std::to_string(pictures.Port());

    auto& facebook = FacebookManagerWrapper::Instance();
    for (auto [id, asked] : {std::pair{1, 1}, {1, 1}, {2, 1}, {3, 2}}) {
        auto texture = TextureId::None;
        auto routine = facebook.StartRoutine([&]() -> Routine { texture = co_await facebook.FetchPicture(id); });
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }));
        EXPECT_NE(texture, TextureId::None) << id;
        EXPECT_EQ(pictures.asked, asked) << id;
    }
    EXPECT_EQ(FileUtils::ReadFromFile("fb_1_200_x_200.png"), png);
}

TEST_F(Facebook, LatePhotoDoesNotReplacePictureOfNextUser) {
    std::filesystem::create_directories(FileUtils::DataFolder());
    Picture{8, 8, std::vector<uint8_t>(8 * 8 * 4, 200)}.Save(FileUtils::GetFilePath("photo.png"));
    PictureServer pictures(*FileUtils::ReadFromFile("photo.png"));
    ScriptedFacebook::address = "http://127.0.0.1:" + std::to_string(pictures.Port());
    auto picture = SceneObject::FromTemplate("UI/Common/UserPicture", world.SceneRoot())->Get<UserProfileComponent>();
    auto showsPhoto = [&] { return picture->fbImage->Object().IsActive() && !picture->imgProfile->Object().IsActive(); };
    auto wait = [&](int asked) {
        EXPECT_TRUE(StepUntil([&] { return pictures.asked == asked; }));
        Http::Finish(10);
        StepUntil([] { return false; }, 0.01f, 30);
    };
    world.Step(0.01f);

    picture->SetUser({.id = 1, .imgId = 70001});
    picture->SetUser({.id = 2, .imgId = 3});
    wait(1);
    EXPECT_FALSE(showsPhoto());
    EXPECT_EQ(picture->imgProfile->spriteName, "profile_3");

    picture->SetUser({.id = 3, .imgId = 70002});
    picture->Object().SetActive(false);  // as if the player leaves the page before the picture has arrived
    wait(2);
    picture->Object().SetActive(true);
    EXPECT_TRUE(StepUntil(showsPhoto));
}
