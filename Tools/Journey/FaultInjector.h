#pragma once

#include "Server/GameServer.h"
#include "Utility/Random/Random.h"

// Thrown out of a frame when the system kills the game.
struct GameEnded {};

// Random failures for one player, drawn from a seed. BeginDay() decides how bad a day is: no failures, some, many, or only a slow server.
class FaultInjector {
public:
    struct RequestFault {
        double secondsToServer = 0;  // until the request reaches the server
        std::optional<Trouble> trouble;
    };

    explicit FaultInjector(uint64_t seed) : _random(seed) {}

    void BeginDay();
    // Ends all failures until BeginDay().
    void Rest() { _secondsToAnswer = _requestsInTrouble = _framesToEnd = _fullDisks = _wrongClocks = 0; }
    bool HasCausedFault() const { return _hasCausedFault; }           // something has failed today

    RequestFault DrawRequestFault();
    bool ShouldKillGame();     // returns whether the system kills the game in this frame
    size_t DrawWrittenFileCount() {
        return static_cast<size_t>(_random.Range(0, 4));
    }  // how many files are still written when the game is killed
    bool ShouldFillDisk();  // returns whether the disk becomes full now
    int64_t DrawClockError();  // returns by how many milliseconds the device's clock is now ahead, or behind if negative; usually 0

private:
    bool Happens(int inHundred) { return _random.Range(0, 100) < inHundred; }

    FreeRandom _random;
    int _secondsToAnswer = 0;  // for every request; 0: no delay
    int _requestsInTrouble = 0;  // percentage of requests that fail or are delayed
    int _framesToEnd = 0;  // average number of frames until the game is killed; 0: never
    int _fullDisks = 0, _wrongClocks = 0;  // in percent
    bool _hasCausedFault = false;
};
