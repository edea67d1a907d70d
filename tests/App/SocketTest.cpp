#include "App/WithServer.h"
#include "Communication/DWebSocket.h"
#include "Records/Guilds/GuildRequests.h"
#include "Server/Population.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/Millis.h"

namespace {
constexpr auto Channel = "/guilds/joint_requests/1";  // the channel of player 1

struct Listener : Trackable {
    explicit Listener(WebSocket& socket) {
        socket.OnOpen.Subscribe(*this, [this] { story += "open "; });
        socket.OnMessage.Subscribe(*this, [this](const std::string& text) { story += text.size() < 20 ? text + " " : "long "; });
        socket.OnClose.Subscribe(*this, [this](WebSocketCloseCode code) { story += std::to_string(static_cast<int>(code)) + " "; });
        socket.OnReconnectEstablished.Subscribe(*this, [this] { story += "back "; });
    }
    std::string story;
};
}  // namespace

class SocketClient : public WithServer {
protected:
    std::vector<HttpHeader> Token() { return {{"X-AUTH-TOKEN", RestService::Instance().ServerToken}}; }
    bool StepUntilStory(const std::string& story, Listener& listener, float step = 0.01f) {
        bool isSo = StepUntil([&] { return listener.story == story; }, step);
        EXPECT_EQ(listener.story, story);
        return isSo;
    }
    // Opens a websocket that reconnects by itself, and waits until it is open.
    bool OpenWithReconnect(WebSocket& socket, Listener& listener) {
        socket.EnabledReconnect = true;
        socket.Connect();
        return StepUntilStory("open ", listener);
    }
    void SendCommand(std::string command) {
        HttpAnswer answer;
        struct Owner : RoutineOwner {
        } owner;
        auto routine = owner.StartRoutine([&]() -> Routine { answer = co_await Http::Send(CommandFor(*server, command)); });
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }));
        EXPECT_EQ(answer.status, 200) << answer.body;
    }
};

TEST_F(SocketClient, MessagesArriveCompleteAndInOrder) {
    ASSERT_TRUE(Login({}));
    WebSocket socket(DnsResolver::GetSocketAddress(Channel), Token());
    Listener listener(socket);
    socket.Connect();
    ASSERT_TRUE(StepUntilStory("open ", listener));
    for (auto text : {std::string("one"), std::string("two"), std::string(300'000, 'x'), std::string("three")})
        server->SendToSockets(Channel, text);
    StepUntilStory("open one two long three ", listener);
}

// None of the messages gets lost.
TEST_F(SocketClient, UnreadMessagesStayOnServerUntilNextFrame) {
    constexpr int Count = 24;
    ASSERT_TRUE(Login({}));
    WebSocket socket(DnsResolver::GetSocketAddress(Channel), Token());
    std::string heard, expected;
    struct : Trackable {
    } listener;
    socket.OnMessage.Subscribe(listener, [&heard](const std::string& text) { heard += text[0]; });
    socket.Connect();
    ASSERT_TRUE(StepUntil([&] { return socket.Connected(); }));
    std::atomic<int> sent = 0;
    std::thread sender([&] {
        for (; sent < Count; ++sent)
            server->SendToSockets(Channel, std::string(1 << 20, static_cast<char>('0' + sent)));
    });
    for (int before = -1; before != sent || sent == 0;) {  // until the server can't send any more
        before = sent;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    EXPECT_LT(sent, Count);
    for (int i = 0; i < Count; ++i)
        expected += static_cast<char>('0' + i);
    EXPECT_TRUE(StepUntil([&] { return heard.size() == Count; }));
    sender.join();
    EXPECT_EQ(heard, expected);
}

// All players wait while the server sends a chat message. So it closes the connection of a game that doesn't read.
TEST_F(SocketClient, ReconnectsWhenServerDidNotWait) {
    ASSERT_TRUE(Login({}));
    WebSocket socket(DnsResolver::GetSocketAddress(Channel), Token());
    Listener listener(socket);
    ASSERT_TRUE(OpenWithReconnect(socket, listener));
    const std::string message(1 << 20, 'x');
    auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < 30; ++i)  // more than the connection can store
        server->SendToSockets(Channel, message, HttpServer::SlowClients::AreClosed);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(8)) << "a server that waits does so for ten seconds";
    EXPECT_TRUE(StepUntil([&] { return listener.story.ends_with("open back "); }, 0.1f)) << listener.story;
}

TEST_F(SocketClient, ReconnectsUnlessServerClosedNormally) {
    struct Case {
        int code;
        const char* story;
    };
    ASSERT_TRUE(Login({}));
    for (auto [code, story] : {Case{1001, "open 1001 open back "}, {4000, "open 1004 open back "}, {1000, "open 1000 "}}) {
        WebSocket socket(DnsResolver::GetSocketAddress(Channel), Token());
        Listener listener(socket);
        ASSERT_TRUE(OpenWithReconnect(socket, listener));
        server->CloseSockets(Channel, code);
        StepUntilStory(story, listener, 0.1f);
        EXPECT_FALSE(socket.IsCurrentlyReconnecting());
        EXPECT_EQ(socket.Connected(), code != 1000);
    }
}

TEST_F(SocketClient, StopsReconnectingAfterClose) {
    ASSERT_TRUE(Login({}));
    WebSocket socket(DnsResolver::GetSocketAddress(Channel), Token());
    Listener listener(socket);
    ASSERT_TRUE(OpenWithReconnect(socket, listener));
    server->CloseSockets(Channel, 1001);
    ASSERT_TRUE(StepUntil([&] { return socket.IsCurrentlyReconnecting(); }));
    socket.Close();
    for (int i = 0; i < 300; ++i)
        world.Step(0.1f);
    EXPECT_TRUE(StepUntil([&] { return server->CountSockets(Channel) == 0; }));
    EXPECT_EQ(listener.story, "open 1001 ");
}

TEST_F(SocketClient, OpensOnlyChannelsOfLoggedInPlayer) {
    ASSERT_TRUE(Login({}));
    struct Case {
        const char* path;
        bool hasToken, opens;
    };
    for (auto [path, hasToken, opens] : {Case{Channel, true, true},
                                         {Channel, false, false},
                                         {"/guilds/chat/0", true, false},
                                         {"/guilds/chat/1000000000000", true, false},
                                         {"/guilds/joint_requests/2", true, false}}) {
        WebSocket socket(DnsResolver::GetSocketAddress(path), hasToken ? Token() : std::vector<HttpHeader>());
        Listener listener(socket);
        socket.Connect();
        StepUntilStory(opens ? "open " : "1006 ", listener);
    }
    EXPECT_THROW(WebSocket("https://example.org"), std::invalid_argument);
}

// The connection survives a short absence. During a longer one it is closed until the player returns.
TEST_F(SocketClient, ReconnectsAfterLongTimeInBackground) {
    ASSERT_TRUE(Login({}));
    DWebSocket line;
    line.Initialize(DnsResolver::GetSocketAddress(Channel));
    ASSERT_TRUE(StepUntil([&] { return line.IsOpen(); }));
    line.Initialize(DnsResolver::GetSocketAddress(Channel));  // closes the first connection
    ASSERT_TRUE(StepUntil([&] { return line.IsOpen() && server->CountSockets(Channel) == 1; }));
    world.Step(0.01f);
    int returns = 0;
    std::string heard;
    line.OnMessageHandler.Subscribe(line, [&](const std::string& text) { heard = text; });
    auto hears = [&](const char* text) {
        server->SendToSockets(Channel, text);
        return StepUntil([&] { return heard == text; });
    };
    line.OnReconnect.Subscribe(line, [&] { ++returns; });

    world.onToBackground.Raise();
    DeviceClock::SetAhead(5'000);
    world.Step(1);
    world.onFromBackground.Raise();
    EXPECT_TRUE(hears("one"));
    EXPECT_EQ(returns, 0) << "the connection was never closed";

    world.onToBackground.Raise();
    DeviceClock::SetAhead(20'000);
    EXPECT_TRUE(StepUntil([&] { return server->CountSockets(Channel) == 0; }));
    world.onFromBackground.Raise();
    EXPECT_TRUE(StepUntil([&] { return returns == 1; }, 0.1f));
    EXPECT_TRUE(line.IsOpen());

    // A closed connection stays closed, also after the next absence.
    world.onToBackground.Raise();
    line.Close();
    DeviceClock::SetAhead(40'000);
    world.onFromBackground.Raise();
    for (int i = 0; i < 100; ++i)
        world.Step(0.1f);
    EXPECT_TRUE(StepUntil([&] { return server->CountSockets(Channel) == 0; }));
    line.Initialize(DnsResolver::GetSocketAddress(Channel));
    ASSERT_TRUE(StepUntil([&] { return line.IsOpen(); }));
    EXPECT_TRUE(hears("two")) << "closing the old connection must not close the new one";
    DeviceClock::SetAhead(0);
}

TEST_F(SocketClient, ReceivesTeamMessagesUntilPlayerIsRemoved) {
    constexpr int64_t Team = Population::FirstId, PrivateTeam = Team + 2;
    ASSERT_TRUE(Login({}));
    std::string heard;
    struct : Trackable {
    } listener;
    auto listen = [&](WebSocket& socket) {
        socket.OnMessage.Subscribe(listener, [&](const std::string& text) { heard += text; });
        socket.OnClose.Subscribe(listener, [&](WebSocketCloseCode) { heard += "closed"; });
        socket.Connect();
        return StepUntil([&] { return socket.Connected(); });
    };
    auto hears = [&](std::string_view text) {
        bool isSo = StepUntil([&] { return heard.find(text) != heard.npos; });
        heard.clear();
        return isSo;
    };

    WebSocket answers(DnsResolver::GetSocketAddress(Channel), Token());
    ASSERT_TRUE(listen(answers));
    ASSERT_TRUE(Wait(JoinGuildRequest{.guildId = PrivateTeam}.Send()));
    server->MoveClock(Millis::Minute);
    EXPECT_TRUE(hears("\"accepted\":true,\"guildInfo\":{\"id\":1000000000002"));

    ASSERT_TRUE(Wait(JoinGuildRequest{.guildId = Team}.Send()));
    WebSocket chat(DnsResolver::GetSocketAddress("/guilds/chat/" + std::to_string(Team)), Token());
    ASSERT_TRUE(listen(chat));
    server->MoveClock(6 * Millis::Minute);
    EXPECT_TRUE(hears("chatMessage"));
    struct Case {
        const char *order, *news;
    };
    for (auto [order, news] : {Case{R"("Says", "text": "<size=900> {0} <3")", "<size=900> {0} <3"},
                               {R"("AsksForLives")", "\"donationMessage\""},
                               {R"("AsksForShards")", "\"collectionDonationMessage\""},
                               {R"("AsksToJoin")", "\"pendingJoinRequest\""},
                               {R"("LetsIn")", "\"answerPendingRequest\""},
                               {R"("Gives")", "\"battlePassMessage\""},
                               {R"("Promotes")", "\"promoteBroadcastGuildMessage\":{\"newMemberType\":2}"},
                               {R"("Removes")", "\"kickedGuildMemberProto\":{\"userId\":1}"}}) {
        SendCommand(std::string("{\"mate\": {\"does\": ") + order + "}}");
        EXPECT_TRUE(hears(news)) << order;
    }
    EXPECT_TRUE(StepUntil([&] { return !chat.Connected(); }));
}
