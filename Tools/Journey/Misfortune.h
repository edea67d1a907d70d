#pragma once

#include "Server/GameServer.h"
#include "Utility/Random/Random.h"

// The system has ended the game. Thrown out of a frame, wherever the player is by then.
struct GameEnded {};

// What goes wrong for a player, drawn from a seed: nothing on most days, something on others, and on a few nearly everything.
class Misfortune {
public:
    struct Fate {
        double secondsThere = 0;  // until the request arrives
        std::optional<Trouble> trouble;
    };

    explicit Misfortune(uint64_t seed) : _random(seed) {}

    void BeginDay();
    void Rest() { _requestsInTrouble = _framesToEnd = 0; }  // all is well until the next day
    bool HasStruck() const { return _hasStruck; }           // today

    Fate OfRequest();
    bool EndsGame();  // in this frame

private:
    bool Happens(int inHundred) { return _random.Range(0, 100) < inHundred; }

    FreeRandom _random;
    int _requestsInTrouble = 0;  // in a hundred
    int _framesToEnd = 0;        // on average; 0: it goes on
    bool _hasStruck = false;
};
