#pragma once

#include "Utility/Registrations.h"

#include <optional>

// The functions of events that count levels in rounds of their own. The first one that returns a round names the next level.
enum class LevelRoundsOrder { NextLeagueRound };

// What the next level is called while an event counts the levels in rounds of its own: on home's Play button and in the popup before
// the level, which then have the league's colours, however hard the level is. Registered at the end of the event's .cpp:
//
//     LEVEL_ROUNDS(NextLeagueRound)  // std::optional<LevelRound> NextLeagueRound(): none while the player takes no part
//
struct LevelRound {
    int number;                     // from 1
    const char *title, *playLabel;  // terms that take it

    static std::optional<LevelRound> Next();
};

using LevelRounds = Registrations<std::optional<LevelRound> (*)()>;
LevelRounds& GetLevelRounds();

#define LEVEL_ROUNDS(function) static const bool isLevelRounds##function = GetLevelRounds().Add(LevelRoundsOrder::function, &function);
