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

// Requests are answered in the same thread, and the device's clocks only go with the frames of a test, so that it goes the same way on
// a busy machine. Websockets are refused.
class NetworkWithoutWires final : NetworkStandIn {
public:
    NetworkWithoutWires() {
        // A test begins on the minute, however long the machine took until here: so its seed repeats it exactly. Between one and
        // two million seconds, all differences are rounded alike.
        auto now = DeviceClock::UtcNow() / Millis::Minute * Millis::Minute;
        auto seconds = std::ceil(std::max(DeviceClock::SecondsSinceStart(), 0x1p20));
        DeviceClock::StandStillAt(now);
        GoOnFrom(seconds);
        DeviceClock::StandStillAt(now);
        if (!GameTime::IsServerTimeInitialized())
            GameTime::Initialize();
        Http::StandIn = this;
    }
    ~NetworkWithoutWires() {
        Http::StandIn = nullptr;
        auto seconds = DeviceClock::SecondsSinceStart();
        DeviceClock::StandStillAt(0);
        GoOnFrom(seconds);
    }

    void LetPass(float seconds) {
        _now += seconds;
        auto milliseconds = std::llround(_now * 1000);
        DeviceClock::LetPass(milliseconds - std::exchange(_passed, milliseconds));
        Deliver(_now);
    }

    // Says also how many seconds it takes. While there is none, nobody can be reached.
    std::function<HttpAnswer(const HttpRequest&, double& delay)> server;

private:
    struct Letter {
        Reply reply;
        HttpAnswer answer;
        double due;
    };

    // The clock that never jumps.
    static void GoOnFrom(double seconds) { DeviceClock::LetPass(std::llround((seconds - DeviceClock::SecondsSinceStart()) * 1000)); }

    void Carry(const HttpRequest& request, Reply reply) override {
        double delay = 0;
        auto answer = server ? server(request, delay) : HttpAnswer{.transport = TransportStatus::ConnectFailure};
        _letters.push_back({std::move(reply), std::move(answer), _now + delay});
    }
    void Finish(double seconds) override { Deliver(_now + seconds); }
    void Deliver(double until) {
        for (auto letters = std::exchange(_letters, {}); auto& letter : letters)
            if (letter.due <= until)
                letter.reply(letter.answer);
            else
                _letters.push_back(std::move(letter));
    }

    std::vector<Letter> _letters;
    double _now = 0;
    int64_t _passed = 0;
};

enum class Wires : uint8_t { None, Real };  // with real ones there are sockets, and time goes by itself

struct SteppedWorld : World {
    explicit SteppedWorld(Wires wires = Wires::None) {
        if (wires == Wires::None)
            withoutWires.emplace();
    }

    void Step(float seconds) {
        if (withoutWires)
            withoutWires->LetPass(seconds);
        World::Step(seconds);
        // A save takes no longer than its frame, however many of them go by in a moment.
        while (withoutWires && !(Preferences::FindTrouble(SaveGameManager::SaveGameKey) && SaveGameFile::FindTrouble()))
            std::this_thread::yield();
    }

    std::optional<NetworkWithoutWires> withoutWires;
};
