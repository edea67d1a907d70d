#pragma once

#include "Server/GameServer.h"
#include "Utility/Random/Random.h"

// The system has ended the game. Thrown out of a frame, wherever the player is by then.
struct GameEnded {};

// What goes wrong for a player, drawn from a seed: nothing on most days, something on others, and on a few nearly everything;
// or the server takes its time all day.
class Misfortune {
public:
    struct Fate {
        double secondsThere = 0;  // until the request arrives
        std::optional<Trouble> trouble;
    };

    explicit Misfortune(uint64_t seed) : _random(seed) {}

    void BeginDay();
    void Rest() { _secondsToAnswer = _requestsInTrouble = _framesToEnd = _fullDisks = _wrongClocks = 0; }  // until the next day
    bool HasStruck() const { return _hasStruck; }           // today

    Fate OfRequest();
    bool EndsGame();     // in this frame
    size_t CountWritten() { return static_cast<size_t>(_random.Range(0, 4)); }  // files, before it has ended
    bool FillsDisk();    // for a while, from now on
    int64_t SetClock();  // somebody has set the device's clock ahead by so many milliseconds, or back

private:
    bool Happens(int inHundred) { return _random.Range(0, 100) < inHundred; }

    FreeRandom _random;
    int _secondsToAnswer = 0;    // whatever it is
    int _requestsInTrouble = 0;  // in a hundred
    int _framesToEnd = 0;        // on average; 0: it goes on
    int _fullDisks = 0, _wrongClocks = 0;  // in a hundred
    bool _hasStruck = false;
};
