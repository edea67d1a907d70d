#include "App/WithServer.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

namespace {
struct SuccessAnswer {
    bool success = false;
    RECORD(SuccessAnswer, success)
};

struct RenameRequest : BaseServerRequest<RenameRequest, SuccessAnswer> {
    static constexpr std::string_view Url = "/user/update_username";
    std::string newUsername;
    RECORD(RenameRequest, newUsername)
};

struct ProfileAnswer {
    LoginAnswer::Me user;
    int64_t userJourneyLevel = 0;
    RECORD(ProfileAnswer, user, userJourneyLevel)
};
struct ProfileRequest : BaseServerRequest<ProfileRequest, ProfileAnswer> {
    static constexpr std::string_view Url = "/user/get_full";
    int64_t userId = 0;
    RECORD(ProfileRequest, userId)
};

struct UploadRequest : BaseServerRequest<UploadRequest, SuccessAnswer> {
    static constexpr std::string_view Url = "/user/update_data";
    std::string data;
    RECORD(UploadRequest, data)
};

// Uses no sockets, because the test depends on which of two answers arrives first.
class LoginToken : public WithServer {
protected:
    LoginToken() : WithServer(SocketMode::None) {}
};

std::string events;

struct Listener : IAnalyticsClient {
    void SetUserId(const std::string&) override {}
    void SetUserProperty(std::string_view, const Json&, bool) override {}
    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        events += name;
        for (auto& [key, value] : params)
            if (key == "statusCode" || key == "errorCode")
                events += " " + value.ToText();
        events += "; ";
    }
};
}  // namespace

TEST_F(RestClient, RetriesFailedRequestOnceAndReportsIt) {
    struct Case {
        Trouble trouble;
        const char* events;
        bool answers;
    };
    AnalyticsTracker::SetClient(std::make_unique<Listener>());
    ASSERT_TRUE(Login({.username = "Ada"}));
    for (auto& [trouble, expected, answers] : {
             Case{{.times = 1, .status = 500}, "ResponseFailed 500; ", true},
             Case{{.times = 2, .status = 500}, "ResponseFailed 500; ResponseFailed 500; ", false},
             Case{{.times = 1, .isLost = true}, "RequestFail \"ConnectionClosed\"; ", true},
             Case{{.times = 2, .isDropped = true}, "RequestFail \"ConnectionClosed\"; RequestFail \"ConnectionClosed\"; ", false},
             Case{{.times = 1, .isCorrupt = true}, "Exception; FailRequestException; ", true},
             Case{{.times = 1, .isEndless = true}, "RequestFail \"MessageLengthLimitExceeded\"; ", true},
         }) {
        events.clear();
        server->AddTrouble(trouble);
        auto answer = Wait(RenameRequest{.newUsername = "Bea"}.Send(), 0.05f);
        EXPECT_EQ(answer && answer->success, answers) << expected;
        // The event for the exception is sent on its own, so it may come a frame later.
        std::string reported = events;
        if (reported.starts_with("FailRequestException; Exception; "))
            reported = "Exception; FailRequestException; ";
        EXPECT_EQ(reported, expected);
        server->ClearTroubles();
    }
}

TEST_F(RestClient, ReplacesTokenOnlyAfterSuccessfulAnswer) {
    auto& service = RestService::Instance();
    ASSERT_TRUE(Login({}));
    auto first = service.ServerToken;
    ASSERT_EQ(first.size(), 64u);
    server->AddTrouble({.times = 2, .status = 403});
    EXPECT_FALSE(Wait(ProfileRequest{.userId = 1}.Send()));
    EXPECT_EQ(service.ServerToken, first);
    EXPECT_TRUE(Wait(ProfileRequest{.userId = 1}.Send()));
    EXPECT_NE(service.ServerToken, first);
    service.ServerToken = first;  // valid until the next login
    EXPECT_TRUE(Wait(ProfileRequest{.userId = 1}.Send()));
    ASSERT_TRUE(Login({.userId = 1}));
    service.ServerToken = first;
    EXPECT_FALSE(Wait(ProfileRequest{.userId = 1}.Send()));
}

TEST_F(LoginToken, IsKeptWhenOlderAnswerArrivesLate) {
    auto me = Login({}).value().user.id;
    server->AddTrouble({.path = std::string(ProfileRequest::Url), .delay = 0.3});
    auto late = ProfileRequest{.userId = me}.Send();
    world.Step(0.01f);
    ASSERT_TRUE(Login({.userId = me}));
    auto token = RestService::Instance().ServerToken;
    ASSERT_TRUE(Wait(std::move(late)));
    EXPECT_EQ(RestService::Instance().ServerToken, token);
}

TEST_F(RestClient, IgnoresAnswerAfterForgettingAccount) {
    ASSERT_TRUE(Login({}));
    server->AddTrouble({.delay = 0.05});
    auto call = ProfileRequest{.userId = 1}.Send();
    RestService::Instance().ForgetAccount();
    EXPECT_FALSE(Wait(std::move(call)));
    EXPECT_EQ(RestService::Instance().ServerToken, "");
}

TEST_F(LocalServer, KeepsPlayersAndDocumentsAfterRestart) {
    auto first = Login({.username = "Ada", .data = R"({"a":1})"});
    ASSERT_TRUE(first);
    EXPECT_EQ(first->user.id, 1);
    EXPECT_TRUE(first->justRegistered);
    auto second = Login({.username = "Ada", .data = R"({"a":1})"});  // the same data, but from another player
    ASSERT_TRUE(second);
    EXPECT_EQ(second->user.id, 2);

    ASSERT_TRUE(Login({.userId = 1}));
    ASSERT_TRUE(Wait(UploadRequest{.data = R"({"ProgressionData":{"wonLevel":7}})"}.Send()));
    auto profile = Wait(ProfileRequest{.userId = 1}.Send());
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->userJourneyLevel, 8);  // the level to play next

    StartServer();
    auto again = Login({.userId = 1, .packUserData = true});
    ASSERT_TRUE(again);
    EXPECT_FALSE(again->justRegistered);
    EXPECT_EQ(again->user.username, "Ada");
    EXPECT_EQ(again->user.data, R"({"ProgressionData":{"wonLevel":7}})");
}

// When the game asks again, it gets the real answer.
TEST_F(LocalServer, TroubleChangesOnlyOneAnswer) {
    ASSERT_TRUE(Login({.username = "Ada"}));
    auto askAgain = [&] { return Login({.userId = 1}); };
    server->AddTrouble({.changes = Json::Parse(R"({"user": {"id": -1, "username": null}})")});
    auto spoilt = askAgain();
    ASSERT_TRUE(spoilt);
    EXPECT_EQ(spoilt->user.id, -1);
    EXPECT_EQ(spoilt->user.username, "");
    server->AddTrouble({.body = "{}"});
    EXPECT_EQ(askAgain()->user.id, 0);
    auto good = askAgain();
    EXPECT_EQ(good->user.id, 1);
    EXPECT_EQ(good->user.username, "Ada");
}

// Zeros compress well: a few kilobytes of them can unpack to a gigabyte of values.
TEST_F(RestClient, RefusesAnswerWithTooManyValues) {
    struct Numbers {
        std::vector<int32_t> ids;
        RECORD(Numbers, ids)
    };
    std::string zeros;
    for (int i = 0; i < 250'000; ++i)
        zeros += ",0";
    static std::atomic<size_t> logged = 0;
    SetLogListener([](LogLevel, std::string_view text) { logged += text.size(); });
    for (auto [what, arrives] : {std::pair{"few", true}, {"far too many", false}}) {
        server->ClearTroubles();
        server->AddTrouble({.times = 2, .body = "{\"ids\": [0" + (arrives ? zeros.substr(0, 200'000) : zeros) + "]}"});
        EXPECT_EQ(Wait(RestService::Instance().SendRequestToMainServer<Numbers>("/login", Numbers{}), 0.1f).has_value(), arrives) << what;
    }
    SetLogListener(nullptr);
    EXPECT_LT(logged, 5'000u);
}

TEST_F(HttpClient, AbortsSlowAndTooLargeAnswers) {
    struct Case {
        Trouble trouble;
        double seconds;
        TransportStatus status;
    };
    for (auto& [trouble, seconds, status] :
         {Case{{.delay = 2}, 0.3, TransportStatus::Timeout}, Case{{.isEndless = true}, 60, TransportStatus::MessageLengthLimitExceeded}}) {
        server->AddTrouble(trouble);
        HttpAnswer answer;
        struct Owner : RoutineOwner {
        } owner;
        auto routine = owner.StartRoutine([&]() -> Routine {
            answer = co_await Http::Send({.url = server->Address() + "/news", .seconds = seconds, .maxBytes = 100'000});
        });
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }));
        EXPECT_EQ(NameOf(answer.transport), NameOf(status));
        EXPECT_EQ(answer.body, "");
    }
}
