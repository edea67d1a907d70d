#pragma once

#include "Utility/ByPlace.h"

#include <optional>

// What the next level is called while an event counts the levels in rounds of its own: on home's Play button and in the popup before
// the level, which then wear the league's colours, however hard the level is. The event enters itself at the end of its .cpp:
//
//     LEVEL_ROUNDS(1, NextRound)  // std::optional<LevelRound> NextRound(): none while the player takes no part
//
struct LevelRound {
    int number;                     // from 1
    const char *title, *playLabel;  // terms that take it

    static std::optional<LevelRound> Next();  // of the first event that has one
};

using LevelRounds = ByPlace<std::optional<LevelRound> (*)()>;
LevelRounds& GetLevelRounds();

#define LEVEL_ROUNDS(place, function) static const bool isLevelRounds##function = GetLevelRounds().Enter(place, #function, &function);
