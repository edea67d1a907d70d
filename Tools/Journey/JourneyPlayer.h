#pragma once

#include "GameMechanics/Data/PowerUpLevelInfo.h"
#include "JourneyDevice.h"
#include "Utility/Random/Random.h"

class SolitaireEngine;

// Plays level after level. Plans its moves, but sometimes makes a random one. Buys nothing, and gives up when the stock is empty.
class JourneyPlayer {
public:
    JourneyPlayer(uint64_t seed, int movesPerMistake, int overlookedPercent = 0)
        : _random(seed),
          _movesPerMistake(movesPerMistake),
          _overlookedPercent(overlookedPercent) {}
    virtual ~JourneyPlayer() = default;

    // Waits half an hour if the player has no life. Returns whether it had to wait.
    bool WaitForLife(JourneyDevice& device);
    // Returns whether the level was won.
    bool PlayNextLevel(JourneyDevice& device);

protected:
    virtual std::vector<PowerUpLevelInfo> TakePowerUps() { return {}; }  // power-ups to take into the next level
    // Called when the stock is empty and cards are left on the table. Returns whether the player can go on.
    virtual bool GetHelp(SolitaireEngine&) { return false; }

private:
    FreeRandom _random;
    int _movesPerMistake;
    int _overlookedPercent;  // percentage of fitting cards that the player doesn't see
};
