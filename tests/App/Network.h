#pragma once

#include "Communication/RestService.h"
#include "Engine/Scene/World.h"
#include "Server/GameServer.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

// What a login says and answers, as far as these tests look.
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
    std::string username, data;
    bool packUserData = false;
    RECORD(LoginQuestion, userId, username, data, packUserData)
};

// A player's device and the server, both new.
class Network : public testing::Test {
protected:
    Network() {
        std::filesystem::remove_all(folder);
        StartServer();
        RestService::Instance().ForgetAccount();
    }
    ~Network() {
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void StartServer() {
        server.reset();
        server.emplace(GameServer::Options{folder});
        DnsResolver::MainServerAddress = server->Address();
    }

    // Frames of this length until it is so, or for at most ten seconds.
    template <class Condition>
    bool StepUntil(Condition condition, float step = 0.01f, int frames = 5000) {
        for (int i = 0; i < frames && !condition(); ++i) {
            world.Step(step);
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

    std::string folder = testing::TempDir() + "quilted-server-" + std::to_string(getpid());
    World world;
    std::optional<GameServer> server;
};
