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
    void EndFailures() { _secondsUntilAnswer = _failingRequestsPercent = _framesUntilKill = _fullDiskPercent = _wrongClockPercent = 0; }
    bool HasCausedFault() const { return _hasCausedFault; }           // something has failed today

    RequestFault DrawRequestFault();
    bool ShouldKillGame();     // returns whether the system kills the game in this frame
    // Returns how many files are still written when the game is killed.
    size_t DrawWrittenFileCount() { return static_cast<size_t>(_random.Range(0, 4)); }
    // Returns whether the saved game isn't written, or a request isn't sent, because the game is killed just before.
    bool IsLostInKill() { return _random.Range(0, 4) == 0; }
    bool ShouldFillDisk();  // returns whether the disk becomes full now
    int64_t DrawClockError();  // returns by how many milliseconds the device's clock is now ahead, or behind if negative; usually 0

private:
    bool Happens(int inHundred) { return _random.Range(0, 100) < inHundred; }

    FreeRandom _random;
    int _secondsUntilAnswer = 0;      // for every request; 0: no delay
    int _failingRequestsPercent = 0;  // percentage of requests that fail or are delayed
    int _framesUntilKill = 0;         // average number of frames until the game is killed; 0: never
    int _fullDiskPercent = 0, _wrongClockPercent = 0;
    bool _hasCausedFault = false;
};
