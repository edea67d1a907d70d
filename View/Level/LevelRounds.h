#pragma once

#include "Utility/Registrations.h"

#include <optional>

// The functions of events that count levels in rounds of their own. The first one that returns a round names the next level.
enum class LevelRoundsOrder { NextLeagueRound };

// For events that count levels in rounds of their own. While the player takes part, home's Play button and the popup before the level show
// the round instead of the level's number. They use the colours of the league, whatever the level's difficulty. The event registers its
// function at the end of its .cpp:
//
//     LEVEL_ROUNDS(NextLeagueRound)  // std::optional<LevelRound> NextLeagueRound(): empty while the player doesn't take part
struct LevelRound {
    int number;  // counted from 1
    const char *title, *playLabel;  // terms of the texts that contain the number

    static std::optional<LevelRound> Next();  // returns the round of the first event that has one
};

using LevelRounds = Registrations<std::optional<LevelRound> (*)()>;
LevelRounds& GetLevelRounds();

#define LEVEL_ROUNDS(function) static const bool isLevelRounds##function = GetLevelRounds().Add(LevelRoundsOrder::function, &function);
