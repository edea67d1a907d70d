#pragma once

#include "Engine/Network/Http.h"
#include "Engine/Scene/World.h"
#include "Model/Save/SaveGameFile.h"
#include "Model/Save/SaveGameManager.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

// Answers requests on the thread of the test, without sockets. The device's clocks only move with the frames of the test, so a test has the
// same result on every run, also on a busy machine. Websockets are refused.
class InProcessNetwork final : FakeNetwork {
public:
    InProcessNetwork() {
        // Begin each test at a full minute, however long the machine took to get here. Then the same seed gives exactly the same run. Also
        // set the steady clock to at least 2^20 seconds: from there up to 2^21 seconds, all time differences are rounded in the same way.
        auto now = DeviceClock::UtcNow() / Millis::Minute * Millis::Minute;
        auto seconds = std::ceil(std::max(DeviceClock::SecondsSinceStart(), 0x1p20));
        DeviceClock::FreezeAt(now);
        SetSteadyClock(seconds);
        DeviceClock::FreezeAt(now);  // again, because SetSteadyClock() has also changed the time of day
        if (!GameTime::IsServerTimeInitialized())
            GameTime::Initialize();
        Http::Fake = this;
    }
    ~InProcessNetwork() {
        Http::Fake = nullptr;
        auto seconds = DeviceClock::SecondsSinceStart();
        DeviceClock::FreezeAt(0);
        SetSteadyClock(seconds);
    }

    void AdvanceTime(float seconds) {
        _now += seconds;
        auto milliseconds = std::llround(_now * 1000);
        DeviceClock::AdvanceTime(milliseconds - _passedMilliseconds);
        _passedMilliseconds = milliseconds;
        Deliver(_now);
    }

    // Answers a request, and sets the answer's delay in seconds. While this is empty, the server can't be reached.
    std::function<HttpAnswer(const HttpRequest&, double& delay)> server;

private:
    struct PendingRequest {
        Reply reply;
        HttpAnswer answer;
        double due;
    };

    // Moves the steady clock to this time.
    static void SetSteadyClock(double seconds) {
        DeviceClock::AdvanceTime(std::llround((seconds - DeviceClock::SecondsSinceStart()) * 1000));
    }

    void HandleRequest(const HttpRequest& request, Reply reply) override {
        double delay = 0;
        auto answer = server ? server(request, delay) : HttpAnswer{.transport = TransportStatus::ConnectFailure};
        _pendingRequests.push_back({std::move(reply), std::move(answer), _now + delay});
    }
    void Finish(double seconds) override { Deliver(_now + seconds); }
    void Deliver(double until) {
        auto requests = std::exchange(_pendingRequests, {});  // a reply may send the next request
        for (auto& pending : requests) {
            if (pending.due <= until)
                pending.reply(pending.answer);
            else
                _pendingRequests.push_back(std::move(pending));
        }
    }

    std::vector<PendingRequest> _pendingRequests;
    double _now = 0;
    int64_t _passedMilliseconds = 0;
};

enum class SocketMode : uint8_t { None, Real };  // Real: uses sockets and the machine's clocks

struct SteppedWorld : World {
    explicit SteppedWorld(SocketMode sockets = SocketMode::None) {
        if (sockets == SocketMode::None)
            inProcessNetwork.emplace();
    }

    void Step(float seconds) {
        if (inProcessNetwork)
            inProcessNetwork->AdvanceTime(seconds);
        World::Step(seconds);

        // Wait until the save has finished. On a real device it takes less than a frame, but the frames of a test are much shorter.
        // FindTrouble() returns nullopt while the file is being written, and a value afterwards, also if there was no trouble.
        auto isSaved = [] { return Preferences::FindTrouble(SaveGameManager::SaveGameKey) && SaveGameFile::FindTrouble(); };
        while (inProcessNetwork && !isSaved())
            std::this_thread::yield();
    }

    std::optional<InProcessNetwork> inProcessNetwork;
};
