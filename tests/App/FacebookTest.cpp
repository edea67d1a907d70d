#include "App/Device.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "View/Account/FacebookSignIn.h"
#include "View/Popup/AlertPopup.h"

namespace {
// Logs in whoever `userId` names.
struct ScriptedFacebook : IFacebook {
    void LogAppEvent(std::string_view name, double value, const AnalyticsParams& params) override {
        events += std::string(name) + " " + std::to_string(static_cast<int>(value));
        for (auto& [key, text] : params)
            if (key == "userLevel")
                events += " level " + std::to_string(text.AsInteger());
        events += "\n";
    }
    void LogPurchase(double, std::string_view, const AnalyticsParams&) override {}
    void LogIn(std::string_view, Callback<const FacebookLogin&> then) override { then({userId, userId.empty() ? "closed" : ""}); }
    std::string GraphAddress() override { return address; }

    static inline std::string userId, events, address;
};

class Facebook : public Device {
protected:
    Facebook() {
        ScriptedFacebook::events.clear();
        FacebookManagerWrapper::Instance().OnInitialized(std::make_unique<ScriptedFacebook>());
    }
    ~Facebook() { FacebookManagerWrapper::Instance().OnInitialized(nullptr); }

    // What came back, each answer with its number.
    std::vector<SignInStatus> SignIn(std::string userId) {
        ScriptedFacebook::userId = std::move(userId);
        struct Owner : Living {
            std::vector<SignInStatus> answers;
        } owner;
        FacebookSignIn::SignIn({owner, [&owner](SignInStatus status) { owner.answers.push_back(status); }});
        EXPECT_TRUE(StepUntil([&] { return !owner.answers.empty(); }));
        StepUntil([] { return false; }, 0.01f, 20);
        return owner.answers;
    }
};
using Answers = std::vector<SignInStatus>;
}  // namespace

TEST_F(Facebook, LeadsBackToAnOlderGame) {
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(SignIn(""), Answers{SignInStatus::Failed});
    server->Expect({.times = -1, .status = 503});
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::Failed});
    server->ExpectNoTrouble();
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::Linked});

    SwitchOff();
    Use("second device");
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(UserModel::UserId(), 2);
    EXPECT_EQ(SignIn("77"), Answers{SignInStatus::OtherAccount});
    auto question = PopupManager::Instance().GetPopup<AlertPopup>();
    ASSERT_TRUE(question);
    question->confirmButton->click.Raise();
    EXPECT_TRUE(StepUntil([&] { return UserModel::UserId() == 1; }));
}

TEST_F(Facebook, HearsOfLevelsWithTheLevelReachedSince) {
    AnalyticsTracker::Subject.userLevel = 8;
    FacebookManagerWrapper::Instance().OnLevelFinished(false, 7);
    FacebookManagerWrapper::Instance().OnLevelFinished(true, 7);
    EXPECT_EQ(ScriptedFacebook::events, "LevelFinished 7 level 8\n");
}
