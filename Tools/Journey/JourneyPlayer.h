#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "JourneyDevice.h"
#include "Utility/Random/Random.h"

// Goes from level to level. Thinks ahead, slips now and then, buys nothing, and gives up when the stock is empty.
class JourneyPlayer {
public:
    static constexpr int64_t Minute = 60'000;

    explicit JourneyPlayer(uint64_t seed) : _random(seed) {}

    // Half an hour, if there is none. Says whether that was so.
    bool WaitForLife(JourneyDevice& device);
    // Is it won?
    bool PlayNextLevel(JourneyDevice& device);
    LevelJourneySettings Start();

private:
    FreeRandom _random;
};
