#pragma once

#include "Communication/RestService.h"
#include "Engine/Scene/World.h"
#include "Server/GameServer.h"
#include "ServerAtHand.h"
#include "Utility/Time/DeviceClock.h"

#include <gtest/gtest.h>

#include <cmath>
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

// Real: through sockets, and in real time. None: the server answers in the same thread, websockets are refused, and time only passes
// with the frames of a test, so that it goes the same way on a busy machine.
enum class Wires : uint8_t { None, Real };

class NetworkWithoutWires final : public NetworkStandIn {
public:
    explicit NetworkWithoutWires(std::optional<GameServer>& server) : _server(server) {
        // The clocks go on from where they were.
        auto seconds = DeviceClock::SecondsSinceStart();
        DeviceClock::StandStillAt(DeviceClock::UtcNow());
        DeviceClock::LetPass(std::lround((seconds - DeviceClock::SecondsSinceStart()) * 1000));
        Http::StandIn = this;
    }
    ~NetworkWithoutWires() {
        Http::StandIn = nullptr;
        DeviceClock::StandStillAt(0);
    }

    void LetPass(float seconds) {
        DeviceClock::LetPass(std::lround(seconds * 1000));
        _now += seconds;
        Deliver(_now);
    }

private:
    struct Letter {
        Reply reply;
        HttpAnswer answer;
        double due;
    };

    void Carry(const HttpRequest& request, Reply reply) override {
        OutgoingAnswer said{.isDropped = true};
        if (_server)
            said = _server->Answer(AsItArrives(request));
        double due = _now + std::min(said.delay, request.seconds);
        _letters.push_back({std::move(reply), AsItArrives(std::move(said), request), due});
    }
    void Finish(double seconds) override { Deliver(_now + seconds); }
    void Deliver(double until) {
        for (auto letters = std::exchange(_letters, {}); auto& letter : letters)
            if (letter.due <= until)
                letter.reply(letter.answer);
            else
                _letters.push_back(std::move(letter));
    }

    std::optional<GameServer>& _server;
    std::vector<Letter> _letters;
    double _now = 0;
};

// A player's device and the server, both new.
class Network : public testing::Test {
protected:
    explicit Network(Wires wires = Wires::Real) {
        std::filesystem::remove_all(folder);
        if (wires == Wires::None)
            world.withoutWires.emplace(server);
        StartServer();
        RestService::Instance().ForgetAccount();
    }
    ~Network() {
        world.withoutWires.reset();
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void StartServer() {
        server.reset();
        server.emplace(GameServer::Options{folder});
        DnsResolver::MainServerAddress = world.withoutWires ? "http://127.0.0.1:1" : server->Address();
    }

    // Frames of this length until it is so. With wires they last at least ten seconds.
    template <class Condition>
    bool StepUntil(Condition condition, float step = 0.01f, int frames = 5000) {
        for (int i = 0; i < frames && !condition(); ++i) {
            world.Step(step);
            if (!world.withoutWires)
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
    struct : World {
        std::optional<NetworkWithoutWires> withoutWires;
        void Step(float seconds) {
            if (withoutWires)
                withoutWires->LetPass(seconds);
            World::Step(seconds);
        }
    } world;
    std::optional<GameServer> server;
};
