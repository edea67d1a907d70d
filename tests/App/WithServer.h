#pragma once

#include "Communication/RestService.h"
#include "Server/GameServer.h"
#include "DirectServerCalls.h"
#include "OwnServerFiles.h"
#include "SteppedWorld.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

// The members of a login's request and answer that these tests use.
struct LoginAnswer {
    struct Me {
        int64_t id = 0;
        std::string username, data;
        RECORD(Me, id, username, data)
    };
    Me user;
    bool justRegistered = false;
    RECORD(LoginAnswer, user, justRegistered)
};

struct LoginQuestion {
    int64_t userId = 0;
    std::string username;
    std::optional<std::string> data;
    bool packUserData = false;
    RECORD(LoginQuestion, userId, username, data, packUserData)
};

// A test with a new game server and a client that talks to it. The server uses the events, logins and simulated players of
// tests/Server/Files. A test of the real events begins with ownServerFiles.reset().
class WithServer : public testing::Test {
protected:
    explicit WithServer(SocketMode sockets = SocketMode::Real) : world(sockets) {
        std::filesystem::remove_all(folder);
        if (world.inProcessNetwork)
            world.inProcessNetwork->server = [this](const HttpRequest& request, double& delay) {
                return server ? Ask(*server, request, delay) : HttpAnswer{.transport = TransportStatus::ConnectionClosed};
            };
        StartServer();
        RestService::Instance().ForgetAccount();
    }
    ~WithServer() {
        world.inProcessNetwork.reset();
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void StartServer() {
        server.reset();
        server.emplace(GameServer::Options{folder});
        DnsResolver::MainServerAddress = world.inProcessNetwork ? "http://127.0.0.1:1" : server->Address();
    }

    // Runs frames of this length until the condition is true, and returns whether it is. With real sockets, waits 2 ms after each frame.
    template <class Condition>
    bool StepUntil(Condition condition, float step = 0.01f, int frames = 20000) {
        for (int i = 0; i < frames; ++i) {
            if (condition())
                return true;
            world.Step(step);
            if (!world.inProcessNetwork)
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return condition();
    }

    template <class T>
    std::optional<T> Wait(ServerCall<T> call, float step = 0.01f) {
        std::optional<T> answer;
        struct Owner : RoutineOwner {
        } owner;
        auto routine = owner.StartRoutine([&]() -> Routine { answer = co_await std::move(call); });
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }, step));
        world.Step(step);
        return answer;
    }
    std::optional<LoginAnswer> Login(LoginQuestion question) {
        return Wait(RestService::Instance().SendRequestToMainServer<LoginAnswer>("/login", question));
    }

    std::optional<OwnServerFiles> ownServerFiles{std::in_place};
    std::string folder = testing::TempDir() + "quilted-server-" + std::to_string(getpid());
    SteppedWorld world;
    std::optional<GameServer> server;
};

// Suites that need nothing more than this fixture.
using HttpClient = WithServer;
using RestClient = WithServer;
using LocalServer = WithServer;
